/*
 * Keeps values set by the server as text, together with a flag that tells whether they were ever
 * set. A variable in the preferences loads itself when constructed and is written at each change;
 * one in the saved game registers with GameData and goes through Load() and Save().
 * ServerTimedEvent adds an end time under the same flag, so its Load() and Save() run the base
 * ones first.
 */
#include "game/online/facade/ServerVariable.h"

#include <fmt/format.h>

#include "engine/platform/Preferences.h"
#include "game/foundation/data/Invariant.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/gamedata/hub/GameData.h"
#include "game/online/facade/BackEndTime.h"

// m_currentValue is copied from m_defaultValue, which must therefore stay declared before it.
ServerVariable::ServerVariable(std::string uniqueID, const Argument& defaultValue, SaveDestination saveDestination)
    : m_uniqueID(std::move(uniqueID)),
      m_defaultValue(TextOf(defaultValue)),
      m_currentValue(m_defaultValue),
      m_saveDestination(saveDestination) {
    if (saveDestination == SaveDestination::PlayerPreferences)
        OnLoadPlayerPreferences();
    else
        GameData::GetInstance().RegisterSaveGameHandlers(*this);
}

std::string ServerVariable::TextOf(const Argument& value) {
    // An enumeration member is stored by name, which is what GetValueAsType() looks up again.
    if (const auto* member = std::get_if<Argument::EnumMember>(&value.value)) return member->name;
    if (const auto* text = std::get_if<std::string>(&value.value)) return *text;
    if (const auto* flag = std::get_if<bool>(&value.value)) return std::string(Invariant::FormatBool(*flag));
    if (const auto* number = std::get_if<int>(&value.value)) return fmt::to_string(*number);
    if (const auto* number = std::get_if<float>(&value.value)) return Invariant::Format(*number);
    return {};
}

// The unnamed parameter only selects the overload. Text that does not parse gives none, not the
// default value.
std::optional<bool> ServerVariable::Read(bool) const { return Invariant::ParseBool(m_currentValue); }
std::optional<int> ServerVariable::Read(int) const { return Invariant::ParseInt(m_currentValue); }

void ServerVariable::SetValueFromString(std::string value) {
    m_currentValue = std::move(value);
    // Set even when the new value equals the default, so it is then stored as a value of its own.
    HasBeenActivated = true;
    if (m_saveDestination == SaveDestination::PlayerPreferences) OnSavePlayerPreferences();
}

// Part of the stored keys, such as "ABVars.Sale.Value" for the ID "Sale". A change here or to an
// ID loses touch with values already saved.
std::string ServerVariable::SaveID_Prefix() const { return fmt::format("ABVars.{}.", m_uniqueID); }

void ServerVariable::Load(const ZRKeyValueStore& store) {
    HasBeenActivated = store.GetBool(SaveID_Activated());
    // Going back to the default keeps a value from an earlier load out of a store that has none.
    m_currentValue = HasBeenActivated ? store.GetString(SaveID_Value()) : m_defaultValue;
}

void ServerVariable::Save(ZRKeyValueStore& store) {
    store.SetBool(SaveID_Activated(), HasBeenActivated);
    if (HasBeenActivated)
        store.SetString(SaveID_Value(), m_currentValue);
    else
        store.Remove(SaveID_Value());
}

void ServerVariable::OnLoadPlayerPreferences() {
    HasBeenActivated = Preferences::GetInt(SaveID_Activated()) != 0;
    if (HasBeenActivated) m_currentValue = Preferences::GetString(SaveID_Value());
}

void ServerVariable::OnSavePlayerPreferences() const {
    Preferences::SetInt(SaveID_Activated(), HasBeenActivated);
    if (HasBeenActivated)
        Preferences::SetString(SaveID_Value(), m_currentValue);
    else
        Preferences::Delete(SaveID_Value());
}

TimeSpan ServerTimedEvent::TimeRemaining() const { return BackEndTime::TimeUntil(m_utcEndTime); }

void ServerTimedEvent::SetEndTimeUTC(DateTime time) {
    // The flag is tested too, so the first call goes through even if the time equals the initial
    // one. A second EndEventNow() stops here and requests no further save.
    if (HasBeenActivated && m_utcEndTime == time) return;  // each refresh ends once more what has ended
    m_utcEndTime = time;
    HasBeenActivated = true;
    GameData::GetInstance().RequestSaveGame();
}

void ServerTimedEvent::Load(const ZRKeyValueStore& store) {
    ServerVariable::Load(store);
    // Needs the flag that the base Load() has just read.
    m_utcEndTime = HasBeenActivated ? store.GetDateTime(SaveID_EndDateUTC()) : DateTime();
}

void ServerTimedEvent::Save(ZRKeyValueStore& store) {
    ServerVariable::Save(store);
    if (HasBeenActivated)
        store.SetDateTime(SaveID_EndDateUTC(), m_utcEndTime);
    else
        store.Remove(SaveID_EndDateUTC());
}
