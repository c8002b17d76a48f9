#include "game/items/look/WargearTexturer.h"

#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"
#include "game/presentation/rendering/PerformanceManager.h"
#include "tests/support/DressedKnight.h"

namespace {

bool IsCached(std::string_view fileName) { return WargearTexturerCache::GetInstance().Find(fileName); }

// Whether the slot's baked texture has about that colour at a place, counted from the top left as its design is.
testing::AssertionResult Shows(const DressedKnight& knight, ItemSlot slot, Vec2 place, int rgb) {
    const auto baked = knight.dresser.GetSlotState(slot).m_instancedMtl->MainTexture();
    const auto pixels = std::static_pointer_cast<RenderTexture>(baked)->ReadPixels();
    const bool atlas = WargearTexturer::GetTextureEnumForSlot(slot) == WargearTexture::Livery;
    const glm::ivec2 at(place * pixels->Size() / (atlas ? 1024.f : 256.f));
    const Color32 pixel = pixels->Pixel(at.x, pixels->Height() - 1 - at.y);
    const Vec3 seen(pixel.r, pixel.g, pixel.b), wanted(rgb >> 16, rgb >> 8 & 255, rgb & 255);
    if (glm::distance(seen, wanted) < 10) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "it shows " << seen.x << " " << seen.y << " " << seen.z;
}

}  // namespace

TEST(WargearTexturer, PaintLandsWhereItBelongs) {
    using enum ItemSlot;
    constexpr int kGrey = 0x8a9099, kRed = 0xa5252b, kYellow = 0xe5b325, kGold = 0xe0b04a, kIvory = 0xf2ead6;
    const Vec2 shieldLeft(885, 690), shieldRight(985, 690), shieldEmblem(937, 770), shieldTrim(904, 632);
    const Vec2 plate(128, 60), accent(16, 12), banner(721, 720);
    TestWorld world({.display = EngineOptions::Display::Offscreen});
    DressedKnight knight;
    KnightStateSlot& shield = knight.state->GetSlot(Shield);
    shield.m_colA = "oathblood_red";
    shield.m_colB = "beacon_yellow";
    knight.state->m_currentTrimColor = "reliquary_gold";
    knight.state->m_currentPattern = "pattern_halved";
    knight.state->m_currentEmblem = "emblem_1";
    knight.state->GetSlot(Chest).CopyCustomisation(shield);
    knight.dresser.RefreshKnight();
    EXPECT_TRUE(Shows(knight, Shield, shieldTrim, kGold));
    EXPECT_TRUE(Shows(knight, Legs, {230, 690}, kGrey));
    for (const Vec2& unpainted : {shieldLeft, shieldRight, shieldEmblem})
        EXPECT_TRUE(Shows(knight, Shield, unpainted, kRed));
    EXPECT_TRUE(Shows(knight, Weapon_Cannon, plate, kRed));
    EXPECT_FALSE(Shows(knight, Weapon_Cannon, accent, kYellow));

    knight.state->MarkAsPainted(None);
    knight.dresser.RefreshKnight();
    EXPECT_TRUE(Shows(knight, Shield, shieldLeft, kRed));
    EXPECT_TRUE(Shows(knight, Shield, shieldRight, kYellow));
    EXPECT_TRUE(Shows(knight, Shield, shieldEmblem, kIvory));
    EXPECT_TRUE(Shows(knight, Weapon_Cannon, accent, kYellow));
    EXPECT_TRUE(Shows(knight, Chest, banner, kYellow));

    shield.m_colB = "none";
    knight.dresser.RefreshKnight();
    EXPECT_TRUE(Shows(knight, Shield, shieldRight, kRed));
    EXPECT_TRUE(Shows(knight, Shield, shieldEmblem, kIvory));

    // The Ironsunder's weapons take its second colour, but its helm the first.
    knight.state->ApplySpecialLivery("LP49");
    knight.dresser.RefreshKnight();
    EXPECT_TRUE(Shows(knight, Shield, shieldLeft, 0x2e3037));
    EXPECT_TRUE(Shows(knight, Weapon_Cannon, plate, 0xd9661f));
    EXPECT_TRUE(Shows(knight, Helm, plate, 0x2b2d33));
}

TEST(WargearTexturer, AWeakDeviceGetsTheSamePaintAtHalfTheSize) {
    TestWorld world({.display = EngineOptions::Display::Offscreen});
    PerformanceManager::SetUserQualityLevel(EUserVisualQualityLevels::Low);
    PerformanceManager::ApplyPerformanceSettings();
    const DressedKnight knight(KnightInstance::Player, "LP49");
    EXPECT_EQ(knight.dresser.GetMainTexture()->Size(), Vec2(512));
    EXPECT_EQ(knight.dresser.GetSlotState(ItemSlot::Helm).m_instancedMtl->MainTexture()->Size(), Vec2(128));
    EXPECT_TRUE(Shows(knight, ItemSlot::Shield, {885, 690}, 0x2e3037));
    EXPECT_TRUE(Shows(knight, ItemSlot::Weapon_Cannon, {128, 60}, 0xd9661f));
}

TEST(WargearTexturer, ASourceStaysWhileEitherKnightNeedsIt) {
    TestWorld world;
    DressedKnight player(KnightInstance::Player, "LP1"), opponent(KnightInstance::Opponent, "LP1");
    EXPECT_NE(player.dresser.GetMainTexture(), opponent.dresser.GetMainTexture());
    const std::weak_ptr<Texture> source = Assets::Load<Texture>("Wargear/Liveries/LP1_Diffuse");

    player.state->ApplySpecialLivery("LP2");
    player.dresser.RefreshKnight();
    EXPECT_TRUE(IsCached("LP1_Diffuse"));
    opponent.state->ApplySpecialLivery("LP2");
    opponent.dresser.RefreshKnight();
    EXPECT_FALSE(IsCached("LP1_Diffuse"));
    world.Step(2);
    EXPECT_TRUE(source.expired());

    WargearTexturerCache::GetInstance().Load(TexCacheKnightInstance::Player, "Checkerboard", "Wargear/ItemTextures",
                                             true, false);
    WargearTexturerCache::GetInstance().Load(TexCacheKnightInstance::Player, "Sun", "Wargear/Emblems", false, true);
    WargearManagers::OnExitFE();
    EXPECT_FALSE(IsCached("LP2_Diffuse"));
    EXPECT_TRUE(IsCached("Checkerboard") && IsCached("Sun"));
}

TEST(WargearTexturer, EveryTextureThatTheCatalogueNamesExists) {
    TestWorld world;
    const WargearDatabase& database = *WargearDatabase::GetInstance();
    const auto check = [](const std::string& folder, std::initializer_list<std::string> files) {
        for (const std::string& file : files)
            EXPECT_TRUE(file.empty() || Assets::Exists<Texture>(folder + file)) << file;
    };
    for (const WargearLiveryData& livery : database.GetLiveries()) {
        check("Wargear/Liveries/",
              {livery.m_thumbnailFileName, livery.m_diffuseMapFileName, livery.m_specularMapFileName,
               livery.m_baseColMaskFileName, livery.m_trimMaskFileName});
        for (const auto* list : {&livery.m_patternMaps, &livery.m_patternLayouts})
            for (const auto& entry : *list)
                check("Wargear/Liveries/", {entry.m_textureFileName, entry.m_thumbnailFileName});
    }
    for (const auto& emblem : database.GetEmblems())
        check("Wargear/Emblems/", {emblem.m_textureFileName, emblem.m_maskFileName, emblem.m_thumbnailFileName});
}
