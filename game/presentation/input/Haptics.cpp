#include "game/presentation/input/Haptics.h"

#include <fmt/format.h>

#include "engine/core/Time.h"
#include "engine/data/Fields.h"

void Haptics::Describe(Fields<Haptics>& f) {
    f.Base<Component>();
    OPERATION(DEV_TriggerImpact_Light);
    OPERATION(DEV_TriggerImpact_Medium);
    OPERATION(DEV_TriggerImpact_Heavy);
    OPERATION(DEV_TriggerImpact_Pattern1);
    OPERATION(DEV_TriggerSelect_SelChanget);
    OPERATION(DEV_TriggerNotif_Success);
    OPERATION(DEV_TriggerNotif_Error);
    OPERATION(DEV_TriggerNotif_Warning);
}

void Haptics::OnCreated() {
    s_instance = this;
    m_device->Send(HapticDevice::Request::Init);
}

void Haptics::OnFrame(float) {
    const double now = Time::UnscaledNow();
    if (now >= m_timeOfNextPatternBeat) TriggerNextPatternBeat();
    if (now >= m_drumrollSafetyStopTime) StopDrumroll();
    if (now >= m_timeOfNextDrumrollBeat) TriggerNextDrumrollBeat();
}

void Haptics::TriggerImpact(ImpactTypes type) {
    using enum HapticDevice::Request;
    switch (type) {
    case ImpactTypes::Light: return m_device->Send(TriggerImpact_Light);
    case ImpactTypes::Medium: return m_device->Send(TriggerImpact_Medium);
    case ImpactTypes::Heavy: return m_device->Send(TriggerImpact_Heavy);
    }
}

void Haptics::TriggerSelection(SelectionTypes type) {
    if (type == SelectionTypes::SelectionChanged) m_device->Send(HapticDevice::Request::TriggerSelectionChange);
}

void Haptics::TriggerNotification(NotificationTypes type) {
    using enum HapticDevice::Request;
    switch (type) {
    case NotificationTypes::Success: return m_device->Send(TriggerNotification_Success);
    case NotificationTypes::Error: return m_device->Send(TriggerNotification_Error);
    case NotificationTypes::Warning: return m_device->Send(TriggerNotification_Warning);
    }
}

void Haptics::Prewarm_ImpactGenerators() {
    m_device->Send(HapticDevice::Request::PrepareGenerator_ImpactLight);
    m_device->Send(HapticDevice::Request::PrepareGenerator_ImpactMedium);
    m_device->Send(HapticDevice::Request::PrepareGenerator_ImpactHeavy);
}

void Haptics::Prewarm_SelectionGenerator() { m_device->Send(HapticDevice::Request::PrepareGenerator_Selection); }

void Haptics::Prewarm_NotifGenerator() { m_device->Send(HapticDevice::Request::PrepareGenerator_Notification); }

void Haptics::StartPattern(const std::vector<PatternBeat>& pattern) {
    StopDrumroll();
    m_patternQueue.assign(pattern.begin(), pattern.end());
    TriggerNextPatternBeat();
}

void Haptics::TriggerImpactPattern_DotDotDash() {
    StartPattern({{ImpactTypes::Light, 0.12f}, {ImpactTypes::Light, 0.08f}, {ImpactTypes::Heavy, 0}});
}

void Haptics::TriggerNextPatternBeat() {
    if (m_patternQueue.empty()) return;
    const PatternBeat beat = m_patternQueue.front();
    m_patternQueue.pop_front();
    Log::Warning(fmt::format("{}, {} @ {}", EnumName(beat.ImpactType), beat.Duration, Time::UnscaledNow()));
    TriggerImpact(beat.ImpactType);
    m_timeOfNextPatternBeat = Time::UnscaledNow() + beat.Duration;
}

void Haptics::StartImpactDrumroll(PatternBeat loopingBeat) {
    StopPattern();
    m_drumrollBeat = loopingBeat;
    m_drumrollSafetyStopTime = Time::UnscaledNow() + c_drumrollSafetyTimer;
    TriggerNextDrumrollBeat();
}

void Haptics::TriggerNextDrumrollBeat() {
    if (!m_drumrollBeat) return;
    TriggerImpact(m_drumrollBeat->ImpactType);
    m_timeOfNextDrumrollBeat = Time::UnscaledNow() + m_drumrollBeat->Duration;
}
