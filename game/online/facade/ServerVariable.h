#pragma once

#include <optional>
#include <string>

#include "engine/data/Argument.h"
#include "game/foundation/data/DateTime.h"
#include "game/gamedata/hub/ISaveGameHandler.h"

// A named value by which the server can change the game for one player. It is kept as text, in the saved game or in the
// preferences.
class ServerVariable : public ISaveGameHandler {
public:
    enum class SaveDestination { SaveData, PlayerPreferences };

    ServerVariable(std::string uniqueID, const Argument& defaultValue, SaveDestination saveDestination);

    const std::string& CurrentValue() const { return m_currentValue; }
    // The value as a text, a bool, an int or a member of an enumeration; none when it is no such thing.
    template <class T>
    std::optional<T> GetValueAsType() const {
        if constexpr (NamedEnum<T>)
            return EnumFromName<T>(m_currentValue);
        else
            return Read(T{});
    }
    void SetValueFromObject(const Argument& value) { SetValueFromString(TextOf(value)); }
    void SetValueFromString(std::string value);

    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;
    void OnLoadPlayerPreferences();
    void OnSavePlayerPreferences() const;

    std::string SaveID_Prefix() const;  // "ABVars.ID."
    std::string SaveID_Activated() const { return SaveID_Prefix() + "Active"; }
    std::string SaveID_Value() const { return SaveID_Prefix() + "Value"; }
    const std::string& DEBUG_GetName() const { return m_uniqueID; }

    bool HasBeenActivated = false;  // the value is not the default one

private:
    static std::string TextOf(const Argument& value);
    std::optional<std::string> Read(const std::string&) const { return m_currentValue; }
    std::optional<bool> Read(bool) const;
    std::optional<int> Read(int) const;

    std::string m_uniqueID;
    std::string m_defaultValue;
    std::string m_currentValue;
    SaveDestination m_saveDestination;
};

// Something that the server opens until a set time.
class ServerTimedEvent final : public ServerVariable {
public:
    explicit ServerTimedEvent(std::string uniqueID, const Argument& defaultValue = "")
        : ServerVariable(std::move(uniqueID), defaultValue, SaveDestination::SaveData) {}

    bool EventIsActive() const { return HasBeenActivated && TimeRemaining() > TimeSpan::Zero(); }
    TimeSpan TimeRemaining() const;  // never negative
    DateTime UTCEndTime() const { return m_utcEndTime; }
    void SetEndTimeUTC(DateTime time);
    void EndEventNow() { SetEndTimeUTC(DateTime::MinValue()); }

    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;
    std::string SaveID_EndDateUTC() const { return SaveID_Prefix() + "EndDate"; }

private:
    DateTime m_utcEndTime;
};
