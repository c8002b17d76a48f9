#include "game/presentation/audio/AudioBankSetup.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/presentation/audio/ZRAudio.h"

void AudioBankSetup::Describe(Fields<AudioBankSetup>& f) {
    f.Base<Component>();
    FIELD(m_audioBanks);
}

void AudioBankSetup::InitializeOn(const SceneObject& object) {
    if (auto* setup = object.Get<AudioBankSetup>()) setup->Initialize();
}

void AudioBankSetup::Initialize() {
    for (const auto& bank : m_audioBanks) ZRAudio::LoadAudioBank(bank);
}

void AudioBankSetup::Uninitialize() {
    for (const auto& bank : m_audioBanks) ZRAudio::UnloadAudioBank(bank);
}

void AudioBankInit::Describe(Fields<AudioBankInit>& f) { f.Base<Component>(); }

void AudioBankInit::OnCreated() { AudioBankSetup::InitializeOn(Object()); }
