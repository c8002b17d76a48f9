#include "game/ui/widgets/ZRRecommendedActivityBase.h"

#include <algorithm>

#include "engine/canvas/UIRect.h"
#include "engine/core/LetterCase.h"
#include "engine/data/Fields.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/liveops/guidance/HackyInterventionHelper.h"
#include "game/liveops/guidance/ZRInterventionSystem.h"
#include "game/services/purchases/ZRStoreManager.h"
#include "game/ui/widgets/ZRRecommendedActivityHolder.h"

namespace {

bool IsProgressConditionMet(ZRRecommendedActivityBase::eArbitraryProgressCondition condition) {
    using enum ZRRecommendedActivityBase::eArbitraryProgressCondition;
    switch (condition) {
    case None:
    case NOT_IN_USE: break;
    case ChapterGateInterventionPending: return HackyInterventionHelper::IsChapterGateInterventionPending();
    case PatrolsIntroInterventionPending: return HackyInterventionHelper::IsPatrolsMapInterventionPending();
    case ObjectivesIntroInterventionPending: return HackyInterventionHelper::IsObjectivesMapInterventionPending();
    case MonthlyPassSubscribed: return ZRStoreManager::IsSubscriptionValid();
    }
    return false;
}

}  // namespace

void ZRRecommendedActivityBase::Describe(Fields<ZRRecommendedActivityBase>& f) {
    f.Base<Component>();
    FIELD(m_ControlledObject);
    FIELD(m_CarouselBlocker);
    FIELD(m_ShowHighlight);
    FIELD(m_MustShow);
    FIELD(m_StandardPriority);
    FIELD(m_unlockWithMission);
    FIELD(m_unlockAfterIntervention);
    FIELD(m_hideIfConditionIsMet);
}

ZRRecommendedActivityBase::Order ZRRecommendedActivityBase::SortByPriority() {
    return [](const ZRRecommendedActivityBase* a, const ZRRecommendedActivityBase* b) { return a->CompareTo(*b) < 0; };
}

int ZRRecommendedActivityBase::CompareTo(const ZRRecommendedActivityBase& obj) const {
    return (GetPriority() > obj.GetPriority()) - (GetPriority() < obj.GetPriority());
}

void ZRRecommendedActivityBase::InitIfRequired() {
    if (m_initialised) return;
    m_initialised = true;
    m_Transform = m_ControlledObject = &Card();
    if (const UIRect* rect = Card().Get<UIRect>()) m_Width = rect->Width();
    m_OriginalPosition = Card().LocalPosition();
}

void ZRRecommendedActivityBase::SetActivityHolder(ZRRecommendedActivityHolder* holder) { m_ActivityHolder = holder; }

std::string ZRRecommendedActivityBase::FriendlyName() const {
    return m_ControlledObject ? m_ControlledObject->Name() : "not yet known";
}

bool ZRRecommendedActivityBase::ActivityWantsToBeShown() {
    if (!m_unlockWithMission.empty()) {
        const GameDataLevel* level = GameData::GetInstance().GetLevelByID(UpperCase(m_unlockWithMission));
        if (level && !level->GetUnlocked()) return false;
    }
    if (ZRUIIInterventionData* data = ZRInterventionSystem::GetInterventionData();
        data && m_unlockAfterIntervention > 0) {
        const ZRUIIIntervention* intervention = data->GetInterventionBySaveID(m_unlockAfterIntervention);
        if (intervention && !intervention->IsCompleted()) return false;
    }
    return std::ranges::none_of(m_hideIfConditionIsMet, IsProgressConditionMet) && CheckWantsToBeShown();
}

bool ZRRecommendedActivityBase::FeatureWasJustUnlocked(FeatureAccess feature) {
    const int level = GameData::GetInstance().GetFeatureUnlockAt(feature);
    bool neverPlayed = false;
    return level >= 0 && GameDataUnlocking::GetLevelUnlocked(level, neverPlayed) && neverPlayed;
}

void ZRRecommendedActivityBase::HideActivity() {
    // A card on the holder's own object would take the whole carousel with it.
    if (!m_ActivityHolder || &m_ActivityHolder->Object() != &Card()) Card().SetActive(false);
}

void ZRRecommendedActivityBase::ShowActivity(bool setup) {
    Card().SetActive(true);
    if (setup) OnAboutToShow();
}

void ZRRecommendedActivityBase::BringToFront() {
    if (const SceneObject* parent = Card().Parent()) Card().SetSiblingIndex(parent->ChildCount() - 1);
}

float ZRRecommendedActivityBase::OffsetOf(eMoveToPosition position, float padding) const {
    switch (position) {
    case eMoveToPosition::CENTRE: break;
    case eMoveToPosition::LEFT: return -(m_Width + padding);
    case eMoveToPosition::RIGHT: return m_Width + padding;
    }
    return 0;
}

void ZRRecommendedActivityBase::MoveToFraction(eMoveToPosition from, eMoveToPosition to, float progress,
                                               float extraPadding) {
    MoveToPosition(
        Math::Lerp(OffsetOf(from, extraPadding), OffsetOf(to, extraPadding), std::clamp(progress, 0.f, 1.f)));
}

void ZRRecommendedActivityBase::MoveToPosition(float relativePosition) {
    if (m_Transform) m_Transform->SetLocalPosition(m_OriginalPosition + Vec3(relativePosition, 0, 0));
}

void ZRRecommendedActivityBase::MoveBy(Vec3 offset) {
    if (m_Transform) m_Transform->SetLocalPosition(m_Transform->LocalPosition() + offset);
}
