#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "game/gamedata/rewards/RewardInstance.h"

class Font;
class Image;
class Sprite;
class TextLabel;
class UIRewardView;

// The body of a dialog that hands out rewards: why, a picture, a few lines, and up to three of the rewards.
class ServerRewardSubDialogPanel final : public Component {
public:
    static constexpr int c_maxRewardViewObjectsInLayout = 3;

    struct Content {
        const RewardList& rewards;
        std::string reason;
        std::vector<std::string> extraLines = {};
        std::shared_ptr<Sprite> image = nullptr;  // may be none
        std::optional<int> itemSeed = {};
        bool checkCharactersInFont = false;  // of the first line, which then stands alone
    };

    static void Describe(Fields<ServerRewardSubDialogPanel>& f);
    static bool AreCharactersInFont(Font& font, std::string_view text);

    void Setup(const Content& content);

private:
    void PlaceLines(const std::vector<std::string>& lines);
    void PlaceMessage(const std::string& message);
    void SetupRewardPreviewList(const RewardList& rewards, std::optional<int> itemSeed);

    Ref<TextLabel> m_RewardReasonDesc;
    std::vector<Ref<TextLabel>> m_ExtraStrings;
    std::vector<Ref<TextLabel>> m_ExtraSpecialStrings;  // in a plain font, which has the letters of more languages
    std::vector<Ref<UIRewardView>> m_rewardPreviewObjs;
    Ref<Image> m_image;  // may be none
};
