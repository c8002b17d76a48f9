#include <gmock/gmock.h>

#include "engine/platform/Preferences.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/knight/KnightState.h"
#include "game/screens/knight/photo/PhotoModeAR.h"
#include "game/screens/knight/photo/PhotoModeAR_DemoSequence.h"
#include "game/screens/knight/photo/PhotoModeAR_Placement.h"
#include "tests/support/RecordedEvents.h"
#include "tests/support/TestGame.h"

namespace {

struct PhotoModeARTest : TestGame {
    static Inventory& Items() { return Hub().GetInventory(); }
    PhotoModeAR& Load() { return *world.Load(R"(<object name="Mode"><PhotoModeAR/></object>)").Get<PhotoModeAR>(); }
    static std::vector<std::string> Describe(const ItemList& items) {
        std::vector<std::string> texts;
        for (const ItemPtr& item : items) texts.push_back(item->ToXmlText());
        return texts;
    }
    static std::vector<std::string> Worn() { return Describe(Hub().GetMainKnightState()->GetEquippedItems()); }
};

TEST_F(PhotoModeARTest, AWeaponSwapIsUndoneAtItsEndOrAtTheNextStart) {
    Items().GetEquippedItem(ItemSlot::Weapon_Gun)->SetItemId("");
    const std::vector<std::string> own = Worn();
    const std::vector<std::string> stores = Describe(Items().GetAllItems());
    for (const bool interrupted : {false, true}) {
        SCOPED_TRACE(interrupted);
        PhotoModeAR& mode = Load();
        mode.SetActionSequenceWeapons();
        EXPECT_EQ(Preferences::GetInt(PhotoModeAR::saveKey_itemSwitchNeeded), 1);
        const std::vector<std::string> borrowed = Worn();
        EXPECT_NE(borrowed, own);
        if (interrupted) {
            SaveAndRestart();
            EXPECT_EQ(Worn(), borrowed);
            PhotoModeAR::RemoveItemIfRequired();
        } else {
            mode.RestoreNormalWeapons();
        }
        EXPECT_EQ(Worn(), own);
        EXPECT_THAT(Describe(Items().GetAllItems()), testing::UnorderedElementsAreArray(stores));
        EXPECT_EQ(Preferences::GetInt(PhotoModeAR::saveKey_itemSwitchNeeded), 0);
        EXPECT_EQ(Preferences::GetString(PhotoModeAR::saveKey_restoreCannon), "");
    }
}

TEST_F(PhotoModeARTest, OnlyAPinchCountsAsTheKnightsSize) {
    PhotoModeAR& mode = Load();
    mode.AdjustScaleNormalised(1);
    EXPECT_EQ(mode.GetModelScale(), Vec3(10));
    EXPECT_NEAR(PhotoModeAR::GetModelScaleMagnitude(), 17.32f, 0.01f);
    mode.SetModelScale_Small();
    EXPECT_NEAR(PhotoModeAR::GetModelScaleMagnitude(), 17.32f, 0.01f);
}

TEST_F(PhotoModeARTest, InTheTestModeTheKnightIsPlacedOnceTheViewWasHeldSteady) {
    RecordedEvents events;
    PhotoModeAR& mode = *world
                             .Load(R"(<object name="Mode"><PhotoModeAR m_planeDetector="."/>
                                 <PhotoModeAR_PlaneHitController m_debugTest="true" m_photoModeAr="."/></object>)")
                             .Get<PhotoModeAR>();
    world.Play(3.4f);
    EXPECT_FALSE(mode.GetProxyTransformPlaced());
    world.Play(0.2f);
    EXPECT_TRUE(mode.GetProxyTransformPlaced());
    ASSERT_EQ(events.All().size(), 1u);
    EXPECT_NEAR(*events.All().front().second.Find("timeSincePlaneFound")->As<double>(), 3.5, 0.05);
}

TEST_F(PhotoModeARTest, TheShowsEnemyIsSeenUntilItHasDissolvedAndASecondShowWaits) {
    const std::vector<std::string> own = Worn();
    world.Load(R"(<object name="Mode"><PhotoModeAR/></object>
        <object name="Show"><PhotoModeAR_DemoSequence m_enemyTemplate="/Store/Enemy" m_photoModeAr="/Mode"/></object>
        <object name="Store" active="false"><object name="Enemy"><PhotoModeAR_DemoSequenceEnemy/></object></object>)");
    PhotoModeAR_DemoSequence& show = *PhotoModeAR_DemoSequence::Instance();
    show.Play();
    show.Play();
    const SceneObject& enemy = world.Find("/Show/DemoSequence_Spawnables/Enemy");
    EXPECT_TRUE(enemy.IsActiveInHierarchy());
    show.BlowUpEnemy();
    world.Play(1.45f);
    EXPECT_TRUE(enemy.IsActiveInHierarchy());
    world.Play(0.15f);
    EXPECT_FALSE(enemy.IsActive());
    world.Get<PhotoModeAR>("/Mode").RestoreNormalWeapons();
    EXPECT_EQ(Worn(), own);
}

TEST_F(PhotoModeARTest, AnEffectOfTheShowStrikesAfterItsDistanceAndGoesAfterItsTime) {
    Ref<SceneObject> shot = &world.Load(R"(<object name="Shot"><MeshRenderer mesh="Cube"/>
        <PhotoModeAR_DemoSequenceVFX m_lifeTime="5" m_velocity="0 0 2" m_fixedDistance="3"/></object>)");
    world.Play(1.4f);
    EXPECT_TRUE(shot->Get<MeshRenderer>()->IsEnabled());
    world.Play(0.2f);
    EXPECT_FALSE(shot->Get<MeshRenderer>()->IsEnabled());
    EXPECT_NEAR(shot->Position().z, 3, 0.05f);
    world.Play(3.5f);
    EXPECT_FALSE(shot);
}

TEST_F(PhotoModeARTest, ItsLayoutHearsThatItIsOffEachTimeItIsShown) {
    SceneObject& monitor = world.Load(R"(<object name="Monitor">
        <PhotoModeAR_ActivationMonitor><OnArModeDeactivated><call on="/Off" do="SetActive" bool="false"/></OnArModeDeactivated>
          <OnArModeActivated><call on="/On" do="SetActive" bool="false"/></OnArModeActivated></PhotoModeAR_ActivationMonitor>
        </object><object name="Off"/><object name="On"/>)");
    SceneObject& off = world.Find("/Off");
    for (int times = 0; times < 2; ++times) {
        EXPECT_FALSE(off.IsActive());
        off.SetActive(true);
        monitor.SetActive(false);
        monitor.SetActive(true);
        world.Step(2);
    }
    EXPECT_TRUE(world.Find("/On").IsActive());
}

}  // namespace
