#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/EnumNames.h"
#include "game/foundation/data/DateTime.h"

enum class ZRDataType { String, Int, Float, Double, Bool, Date, DateTime, StringList, Count };

struct ZRValue {
    std::string m_strValue;
    ZRDataType m_eType = ZRDataType::String;  // what it was created as; it is only a label
    bool m_bModified = false;                 // since the store was last written
};

// The saved game: one flat table of typed values, written as lines such as "Player.Level=I:12".
// A getter gives the fallback for a key that is missing or unreadable. A setter turns line breaks into blanks, and
// refuses, with an error in the log, a key that holds "=" or a line break or begins with "[".
class ZRKeyValueStore {
public:
    static constexpr std::string_view TIME_STAMP_ID = "DateTimeStamp";
    static constexpr std::string_view DEVICE_NAME_ID = "DeviceName";
    static constexpr std::string_view SAVE_GUID_ID = "SaveGUID";
    static constexpr std::string_view HASH_ID = "Hash";
    static constexpr char c_stringListDelimiterChar = '*';
    static constexpr int minimumKeyValuesForValidSave = 10;  // a store is written only with more

    // Alphabetical ("alpha" before "Beta"), and the same in every language. Keys that differ are never equal.
    struct KeyOrder {
        bool operator()(const std::string& a, const std::string& b) const;
    };
    using Entries = std::map<std::string, ZRValue, KeyOrder>;

    explicit ZRKeyValueStore(std::string fileName = {});
    virtual ~ZRKeyValueStore() = default;
    ZRKeyValueStore(const ZRKeyValueStore&) = delete;
    ZRKeyValueStore& operator=(const ZRKeyValueStore&) = delete;

    int GetNumKeys() const { return static_cast<int>(m_Data.size()); }
    int GetChangeCount() const { return m_iDirtyCount; }  // since it was last written
    const Entries& GetData() const { return m_Data; }
    bool ContainsKey(std::string_view key) const { return m_index.contains(key); }
    void Remove(std::string_view key);  // counts as no change
    void ClearAll();

    void SetValue(std::string_view key, std::string_view text, ZRDataType type);
    void SetString(std::string_view key, std::string_view value) { SetValue(key, value, ZRDataType::String); }
    void SetInt(std::string_view key, int value);
    void SetFloat(std::string_view key, float value);
    void SetDouble(std::string_view key, double value);
    void SetBool(std::string_view key, bool value) { SetValue(key, value ? "1" : "0", ZRDataType::Bool); }
    void SetDate(std::string_view key, DateTime value);
    void SetDateTime(std::string_view key, DateTime value);  // to the second
    void SetBitFlag(std::string_view key, int bitIndex, bool value);
    void SetStringList(std::string_view key,
                       const std::vector<std::string>& list);  // but items with "*" or a line feed
    template <NamedEnum E>
    void SetEnum(std::string_view key, E value) {
        const std::string_view name = EnumName(value);
        SetString(key, name.empty() ? std::to_string(static_cast<int>(value)) : std::string(name));
    }

    std::string GetString(std::string_view key, std::string_view fallback = {}) const;
    int GetInt(std::string_view key, int fallback = 0) const;
    float GetFloat(std::string_view key, float fallback = 0) const;
    double GetDouble(std::string_view key, double fallback = 0) const;
    bool GetBool(std::string_view key, bool fallback = false) const;  // any text but "1" is false
    DateTime GetDate(std::string_view key, DateTime fallback = {}) const;
    DateTime GetDateTime(std::string_view key, DateTime fallback = {}) const;
    bool GetBitFlag(std::string_view key, int bitIndex) const;
    std::vector<std::string> GetStringList(std::string_view key) const;  // an empty list comes back as one empty item
    template <NamedEnum E>
    E GetEnum(std::string_view key, E fallback) const {
        return EnumFromName<E>(GetString(key)).value_or(fallback);
    }

    void SetGUIDIfUnset();
    void SetSaveInfo(DateTime timeStamp, std::string_view deviceName);
    DateTime GetSaveTimeStamp() const { return GetDateTime(TIME_STAMP_ID); }
    void GetSaveInfo(std::string& timeStamp, std::string& deviceName) const;  // for the player to read

    // From the store's file, or else its backup. One whose text does not parse is set aside.
    virtual bool Load();
    // After a failure the store holds the lines before the bad one.
    virtual bool Load(std::string_view text);
    bool Parse(std::string_view text);  // adds to what is there
    // The text form, after which nothing counts as changed. None for a store of too few keys.
    std::optional<std::string> ConvertKeyValueDataToMemoryStream();
    std::string CalculateHash() const;

    static std::string_view GetTypeID(ZRDataType type);
    static ZRDataType TypeFromChar(char letter);  // Count for none
    static std::vector<std::string> ParseStringListValue(std::string_view text);
    static std::string BytesToStr(std::string_view bytes);

protected:
    void TakeEntriesOf(ZRKeyValueStore& other);

    int m_iDirtyCount = 0;
    std::string m_strFileName;
    std::vector<std::string_view> m_nonHashedIDs{HASH_ID, TIME_STAMP_ID};

private:
    const std::string* FindText(std::string_view key) const;
    ZRValue& Entry(std::string_view key);
    void DropEntries();

    Entries m_Data;
    std::unordered_map<std::string_view, ZRValue*> m_index;  // into m_Data, whose comparison is too slow for look-ups
};
