#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"

// One text, masked so that it does not show in a search through the files. That is all: it keeps nothing secret.
struct ZRDataValue {
    static constexpr size_t kLongestText = 64;

    static void Describe(Fields<ZRDataValue>& f);

    std::string GetData() const;
    bool SetData(std::string_view text);  // false when it is too long

    std::string id;
    std::vector<int> m_data;  // kLongestText bytes
    int rk = 0;               // from the lowest byte: which pad, where in it the text starts, the text's length
};

// Settings that are not for the repository or the log: the game server's key ("data01") and secret ("data02").
// The asset ships empty; they come from lines such as "data01=..." in a file in the data folder.
class ZRData final : public DataAsset {
public:
    static constexpr std::string_view k_strZRSettingsAssetName = "ZRData";
    static constexpr std::string_view kLocalSettingsFile = "local-settings.txt";

    static void Describe(Fields<ZRData>& f);
    static ZRData& GetInstance();
    static std::string GetKey(int index);  // one of the ten pads

    std::optional<std::string> GetValue(std::string_view id) const;
    void SetValue(std::string_view id, std::string_view text);
    const std::vector<ZRDataValue>& GetDataValues() const { return m_dataValues; }

private:
    struct OfRun;

    std::vector<ZRDataValue> m_dataValues;
};
