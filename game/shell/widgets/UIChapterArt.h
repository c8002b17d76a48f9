#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"
#include "game/ui/widgets/ZRAutocroppedImage.h"

class GameDataLevel;

// One picture, what it stands for, and which part of it each use keeps.
struct ChapterArtResource {
    using VerticalAlign = ZRAutocroppedImage::VerticalAlign;
    static void Describe(Fields<ChapterArtResource>& f);

    std::string DevName = "Friendly Name";
    std::string PeriodicChallengeRef = "[HHPatrol]";  // "default" marks the fallback
    std::string EnvironmentRef = "HH";                // likewise
    int CampaignMapRef = 0;                           // a chapter; -1 marks the fallback
    std::string ResourceName = "resource_path";
    ZRAutocroppedImage::AtlasModes AtlasMode = ZRAutocroppedImage::AtlasModes::Full;
    VerticalAlign ImageAlignV_PeriodicChallenge = VerticalAlign::Center;
    VerticalAlign ImageAlignV_CampaignMapBanner = VerticalAlign::Center;
    VerticalAlign ImageAlignV_CampaignMapFull = VerticalAlign::Center;
};

// The key art of chapters, regions and events, from the asset "UIChapterArt". None only where there is no fallback.
class UIChapterArt final : public DataAsset {
public:
    static void Describe(Fields<UIChapterArt>& f);
    static const UIChapterArt& GetInstance();

    const ChapterArtResource* GetChapterArtResource_ForCampaign(int chapterNumber) const;
    const ChapterArtResource* GetChapterArtResource_ForMission(const GameDataLevel& mission) const;
    const ChapterArtResource* GetChapterArtResource_ForPerChallenge(std::string_view periodicChallengeEnvRef) const;
    int GetCount() const { return static_cast<int>(m_chapterArtResources.size()); }

private:
    template <class Key>
    const ChapterArtResource* Find(Key ChapterArtResource::*key, const Key& wanted, const Key& fallback) const;

    std::vector<ChapterArtResource> m_chapterArtResources;
};
