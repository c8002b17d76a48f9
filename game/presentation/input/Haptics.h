#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/scene/Component.h"
#include "game/presentation/input/HapticDevice.h"

// What the player feels: single impacts, short patterns of them, and drumrolls while an automatic weapon fires.
// Rhythms run on unscaled time. A pattern and a drumroll never play together: starting one stops the other.
class Haptics final : public Component {
public:
    enum class ImpactTypes { Light, Medium, Heavy };
    friend ENUM_NAMES(ImpactTypes, Light, Medium, Heavy);
    enum class SelectionTypes { SelectionChanged };
    friend ENUM_NAMES(SelectionTypes, SelectionChanged);
    enum class NotificationTypes { Success, Error, Warning };
    friend ENUM_NAMES(NotificationTypes, Success, Error, Warning);

    struct PatternBeat {
        ImpactTypes ImpactType = ImpactTypes::Light;
        float Duration = 0;  // seconds until the next beat
    };

    static constexpr float c_drumrollSafetyTimer = 5;  // seconds after which a forgotten drumroll ends

    static void Describe(Fields<Haptics>& f);
    static Haptics* Instance() { return s_instance; }  // the last one created

    void SetDevice(std::unique_ptr<HapticDevice> device) { m_device = std::move(device); }

    void TriggerImpact(ImpactTypes type);
    void TriggerSelection(SelectionTypes type);
    void TriggerNotification(NotificationTypes type);

    // Ahead of a burst, so that its first beat is not late.
    void Prewarm_ImpactGenerators();
    void Prewarm_SelectionGenerator();
    void Prewarm_NotifGenerator();

    void StartPattern(const std::vector<PatternBeat>& pattern);
    void TriggerImpactPattern_DotDotDash();
    void StopPattern() { m_patternQueue.clear(); }

    void StartImpactDrumroll(PatternBeat loopingBeat);
    void StartDrumroll_LightFast() { StartImpactDrumroll({ImpactTypes::Light, 0.12f}); }
    void StartDrumroll_MediumMedium() { StartImpactDrumroll({ImpactTypes::Medium, 0.22f}); }
    void StopDrumroll() { m_drumrollBeat.reset(); }
    void StopActiveDrumroll() { StopDrumroll(); }

    // For the buttons of developer panels.
    void DEV_TriggerImpact_Light() { TriggerImpact(ImpactTypes::Light); }
    void DEV_TriggerImpact_Medium() { TriggerImpact(ImpactTypes::Medium); }
    void DEV_TriggerImpact_Heavy() { TriggerImpact(ImpactTypes::Heavy); }
    void DEV_TriggerImpact_Pattern1() { TriggerImpactPattern_DotDotDash(); }
    void DEV_TriggerSelect_SelChanget() { TriggerSelection(SelectionTypes::SelectionChanged); }
    void DEV_TriggerNotif_Success() { TriggerNotification(NotificationTypes::Success); }
    void DEV_TriggerNotif_Error() { TriggerNotification(NotificationTypes::Error); }
    void DEV_TriggerNotif_Warning() { TriggerNotification(NotificationTypes::Warning); }

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    void TriggerNextPatternBeat();
    void TriggerNextDrumrollBeat();

    static inline Ref<Haptics> s_instance;

    std::unique_ptr<HapticDevice> m_device = std::make_unique<HapticDevice>();
    std::deque<PatternBeat> m_patternQueue;     // a pattern plays while beats are left
    std::optional<PatternBeat> m_drumrollBeat;  // a drumroll plays while there is one
    double m_timeOfNextPatternBeat = 0;
    double m_timeOfNextDrumrollBeat = 0;
    double m_drumrollSafetyStopTime = 0;
};
