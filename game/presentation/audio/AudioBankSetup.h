#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Component.h"

class ZRAudioBank;

// The banks that its object needs. Whoever plays from them calls Initialize first.
class AudioBankSetup : public Component {
public:
    static void Describe(Fields<AudioBankSetup>& f);

    static void InitializeOn(const SceneObject& object);  // if it has a setup
    void Initialize();
    void Uninitialize();

    std::vector<std::shared_ptr<ZRAudioBank>> m_audioBanks;
};

// Initialises the AudioBankSetup of an object on which nothing else does.
class AudioBankInit : public Component {
public:
    static void Describe(Fields<AudioBankInit>& f);

    void OnCreated() override;
};
