#include "game/shell/dev/FeatureTests.h"

#include <filesystem>
#include <utility>

#include "engine/app/Engine.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Font.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/foundation/runtime/animation/ZRKeyframeAnim.h"

void QXTest::Describe(Fields<QXTest>& f) {
    f.Base<Component>();
    FIELD(badTextObject);
    FIELD(testingInProgress);
    FIELD(deleteBadFiles);
    FIELD(copyBadText);
    FIELD(backupFont);
}

void QXTest::OnCreated() {
    if (!testingInProgress) return Object().Destroy();
    if (deleteBadFiles) {
        std::error_code notThere;
        for (const char* name :
             {"/ZRLockFile", "/ZRLockFile.backup", "/savedata.dat", "/savedata.dat.backup", "/savedata.dat.cloud"})
            std::filesystem::remove(Engine::Instance().DataFolder() + name, notThere);
    }
    if (instance) return Object().Destroy();
    instance = this;
    Object().KeepAcrossScenes();
}

void QXTest::OnFrame(float) {
    if (!std::exchange(copyBadText, false)) return;
    for (const Ref<SceneObject>& text : badTextObject)
        if (text) text->Copy({.parent = text->Parent()});
}

void EffectTestWorld::Describe(Fields<EffectTestWorld>& f) {
    f.Base<Component>();
    FIELD(m_explosionPrefab);
    FIELD(m_spawnPos);
    FIELD(m_loopTime);
}

void EffectTestWorld::OnFirstFrame() { ZRPoolManager::Init(); }

void EffectTestWorld::OnFrame(float dt) {
    m_timer += dt;
    if (m_timer < m_loopTime) return;
    m_timer = 0;
    if (m_explosionPrefab)
        ZRPoolManager::AllocFromPool(*m_explosionPrefab, ZRPoolManager::EObjectType::FX, m_spawnPos, Quat(1, 0, 0, 0));
}

void AttachmentTest::Describe(Fields<AttachmentTest>& f) {
    f.Base<Component>();
    FIELD(BoneID);
    FIELD(KFAnimation);
}

void AttachmentTest::OnFirstFrame() {
    if (KFAnimation && !KFAnimation->IsPlaying()) KFAnimation->Play(0);
}

void AttachmentTest::OnLateFrame(float) {
    if (!KFAnimation || !KFAnimation->IsPlaying()) return;
    const int bone = KFAnimation->FindTrackedBone(BoneID);
    if (bone < 0) return;
    const ZRKeyframeAnimBoneTranform place = KFAnimation->GetTrackedBoneTransform(bone);
    Object().SetLocalPosition(place.vPos);
    Object().SetLocalRotation(place.qOrient);
}

void Demo_AimingBlur::Describe(Fields<Demo_AimingBlur>& f) { f.Base<Component>(); }

void dev::Test::Describe(Fields<Test>& f) {
    FIELD(x);
    FIELD(y);
    FIELD(s);
}
