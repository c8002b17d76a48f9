/*
 * Fills a reward panel with a reason, an optional picture, extra text and reward previews, all
 * taken from one Content in Setup. The extra text goes one of two ways: a single message is placed
 * as plain text in a label chosen by its font's characters, while ordinary lines are spread over
 * all labels with tags enabled.
 */
#include "game/liveops/events/ServerRewardSubDialogPanel.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/text/Font.h"
#include "engine/text/TextLabel.h"
#include "game/screens/mission/rewards/UIRewardView.h"

void ServerRewardSubDialogPanel::Describe(Fields<ServerRewardSubDialogPanel>& f) {
    f.Base<Component>();
    FIELD(m_RewardReasonDesc).Required();
    FIELD(m_ExtraStrings);
    FIELD(m_ExtraSpecialStrings);
    FIELD(m_rewardPreviewObjs);
    FIELD(m_image);
}

bool ServerRewardSubDialogPanel::AreCharactersInFont(Font& font, std::string_view text) {
    Log::Info(fmt::format("Check font: {}", font.AssetName()));
    return font.HasCharacters(text);
}

void ServerRewardSubDialogPanel::Setup(const Content& content) {
    m_RewardReasonDesc->SetText(content.reason);
    if (m_image) {
        m_image->SetSprite(content.image);
        // Disables the image when there is no sprite to draw.
        m_image->SetEnabled(content.image != nullptr);
    }
    // Text is placed only if each line has a label. With 2 normal and 1 special label, 4 lines
    // leave all labels as they were.
    if (content.extraLines.size() <= m_ExtraStrings.size() + m_ExtraSpecialStrings.size()) {
        if (content.checkCharactersInFont && !content.extraLines.empty())
            PlaceMessage(content.extraLines.front());
        else
            PlaceLines(content.extraLines);
    }
    SetupRewardPreviewList(content.rewards, content.itemSeed);
}

// As it was written, which may be in any language and is no mark-up.
void ServerRewardSubDialogPanel::PlaceMessage(const std::string& message) {
    TextLabel* styled = m_ExtraStrings.empty() ? nullptr : m_ExtraStrings.front().Get();
    TextLabel* plain = m_ExtraSpecialStrings.empty() ? nullptr : m_ExtraSpecialStrings.front().Get();
    // The styled label wins if its font has all the characters, or if there is no plain label to
    // fall back on; in that case the font is not checked at all. Without a styled label the plain
    // one takes the message.
    const bool fits = styled && (!plain || AreCharactersInFont(*styled->GetFont(), message));
    if (styled) styled->Object().SetActive(fits);
    if (plain) plain->Object().SetActive(!fits);
    if (TextLabel* shown = fits ? styled : plain) shown->SetPlainText(message);
}

void ServerRewardSubDialogPanel::PlaceLines(const std::vector<std::string>& lines) {
    std::vector<Ref<TextLabel>> labels = m_ExtraStrings;
    // Special labels follow the normal ones, so with 2 normal labels the third line goes to the
    // first special one.
    labels.insert(labels.end(), m_ExtraSpecialStrings.begin(), m_ExtraSpecialStrings.end());
    for (size_t i = 0; i < labels.size(); ++i) {
        if (!labels[i]) continue;
        labels[i]->Object().SetActive(i < lines.size());
        if (i >= lines.size()) continue;
        labels[i]->SetTags(true);
        labels[i]->SetText(lines[i]);
    }
}

void ServerRewardSubDialogPanel::SetupRewardPreviewList(const RewardList& rewards, std::optional<int> itemSeed) {
    // Rewards beyond the layout's limit are dropped, and views without a reward are hidden.
    const size_t shown = std::min<size_t>(rewards.size(), c_maxRewardViewObjectsInLayout);
    for (size_t i = 0; i < m_rewardPreviewObjs.size(); ++i) {
        UIRewardView& view = *m_rewardPreviewObjs[i];
        view.Object().SetActive(i < shown);
        if (i < shown) view.ShowReward(rewards[i].get(), itemSeed);
    }
}
