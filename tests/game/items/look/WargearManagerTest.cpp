#include "game/items/look/WargearManager.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/animation/Animator.h"
#include "engine/data/ClassRegistry.h"
#include "engine/data/Fields.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Material.h"
#include "game/items/look/WargearItem.h"
#include "tests/support/DressedKnight.h"

namespace {

using enum ItemSlot;

class AttachListener final : public Component {
public:
    static void Describe(Fields<AttachListener>& f) {
        f.Base<Component>();
        OPERATION(OnAttach);
    }
    void OnAttach(const WeaponWargearAttachData& data) { heard.push_back(data); }

    std::vector<WeaponWargearAttachData> heard;
};

std::string LensMaterials(const SceneObject& knight) {
    const auto nameOn = [&](const char* object) {
        return knight.FindDescendant(object)->Get<Renderer>()->SharedMaterial()->AssetName();
    };
    return nameOn("Knight_Eyes_Forward_Glow") + " " + nameOn("Eyes");
}

}  // namespace

TEST(WargearManager, EveryFamilyWearsEveryItemOnItsAttachPoint) {
    TestWorld world;
    for (const char* livery : {"", "LP44", "LP47", "LP50"}) {
        DressedKnight knight(KnightInstance::Opponent, livery);
        EXPECT_TRUE(Template::Find(KnightModel::GetNPCTemplatePath(knight.state->m_knightMesh))) << livery;
        for (const WargearItemDef& def : WargearDatabase::GetItemDefs()) {
            if (def.liveryItem) continue;
            knight.Wear(def.subType);
            knight.dresser.RefreshKnight();
            const WargearSlotState& slot = knight.dresser.GetSlotState(def.slot);
            ASSERT_EQ(slot.m_attachedObjects.size(), def.slot == Weapon_Melee ? 2u : 1u) << livery << def.id;
            for (const SceneObject* part : slot.m_attachedObjects) {
                EXPECT_TRUE(part->IsWithin(knight.model)) << livery << def.id;
                EXPECT_EQ(part->GetBelow<Renderer>()->SharedMaterial(), slot.m_instancedMtl) << livery << def.id;
            }
        }
        EXPECT_EQ(knight.model.FindDescendant("RightHandFix")->ChildCount(), 1);
    }
    EXPECT_TRUE(world.TakeWarnings().empty());
}

TEST(WargearManager, FamilyAndLiveryChooseTheModels) {
    const struct {
        const char *livery, *helmSet, *gunSet, *helm, *gun;
        bool setBack;
    } cases[] = {
        {"", "AT1", "WT1_C", "AT1", "WT1", false},
        {"", "AT1_M", "", "AT1_M", "WT1", true},
        {"", "../../Player/Player", "nonsense", "AT1", "WT1", false},
        {"LP49", "AT1_Q", "WT1", "AT10", "WT1", false},
        {"LP44", "AT1", "WT1_C", "AT1_C", "WT1_C", false},
        {"LP47", "AT1", "WT1", "AT1_Q", "WT1", true},
        {"LP48", "AT1", "WT1", "AT1_M", "WT1", true},
        {"LP50", "AT1_M", "WT1_D", "AT1_D", "WT1_C", false},
        {"LP44", "AT1", "WT2", "AT1_C", "WT2", false},
        {"LP50", "AT1", "WT2", "AT1_D", "WT2", false},
    };
    TestWorld world;
    world.AddFile("templates/Wargear/WargearItems/WT2/WT2_Brennet.template",
                  "<template src='Wargear/WargearItems/WT1/WT1_Brennet' name='WT2_Brennet'/>");
    WargearDatabase::GetInstance()->m_sets.push_back({.m_setId = "WT2", .m_items = {"Brennet"}});
    GameData::GetInstance().GetMainKnightState()->ApplySpecialLivery("LP48");  // no business of the opponent's helm
    for (const auto& c : cases) {
        DressedKnight knight(KnightInstance::Opponent, c.livery);
        knight.state->GetSlot(Helm).m_strSetID = c.helmSet;
        knight.state->GetSlot(Weapon_Gun).m_strSetID = c.gunSet;
        knight.dresser.RefreshKnight();
        const WargearSlotState& helm = knight.dresser.GetSlotState(Helm);
        EXPECT_EQ(helm.m_setId, c.helm) << c.livery;
        EXPECT_EQ(knight.dresser.GetSlotState(Weapon_Gun).m_setId, c.gun) << c.livery;
        EXPECT_EQ(helm.m_attachedObjects.at(0)->LocalPosition(), c.setBack ? Vec3(0, -0.15f, -0.63f) : Vec3());
    }
}

TEST(WargearManager, ARefreshDoesOnlyWhatHasChanged) {
    TestWorld world;
    DressedKnight knight;
    const Ref<SceneObject> cannon = knight.dresser.GetSlotState(Weapon_Cannon).m_attachedObjects.at(0);
    const auto material = knight.MaterialOf("ShinL");  // each bake makes a new one
    knight.dresser.RefreshKnight();
    EXPECT_EQ(knight.MaterialOf("ShinL"), material);

    knight.state->GetSlot(Legs).m_colA = "oathblood_red";
    knight.dresser.RefreshKnight();
    EXPECT_TRUE(cannon);
    EXPECT_NE(knight.MaterialOf("ShinL"), material);
    EXPECT_EQ(knight.MaterialOf("ShinL")->MainTexture(), knight.dresser.GetMainTexture());
    EXPECT_EQ(knight.MaterialOf("ShinL")->AssetName(), "Knight_Legs [Inst of:Legs]");

    const auto repainted = knight.MaterialOf("ShinL");
    knight.dresser.Reinit();
    EXPECT_NE(knight.MaterialOf("ShinL"), repainted);

    knight.state->GetSlot(Weapon_Cannon).Clear();
    knight.dresser.RefreshKnight();
    EXPECT_FALSE(cannon);
}

TEST(WargearManager, AfterLeavingItWaitsForTheNextModel) {
    TestWorld world;
    DressedKnight knight;
    const auto material = knight.MaterialOf("ShinL");
    WargearManagers::OnExitGame();
    knight.Wear(ItemSubType::GatlingCannon);
    knight.dresser.RefreshKnight();
    knight.dresser.PlayEquippedAnim(Helm);
    EXPECT_EQ(knight.dresser.GetSlotState(Weapon_Cannon).m_itemDef->id, "BattleCannon");
    EXPECT_FALSE(knight.model.Get<Animator>()->GetBool("Equip_Helm"));

    knight.Wear(ItemSubType::BattleCannon);
    knight.model.DestroyNow();
    SceneObject &next = Template::Find("Player/BareKnight")->Copy(), &reflection = next.Copy();
    knight.dresser.Init(knight.state, &next, &reflection, false);
    EXPECT_TRUE(next.FindDescendant("Barrel"));
    const Renderer& mirrored = *reflection.FindDescendant("ShinL")->Get<Renderer>();
    EXPECT_EQ(mirrored.SharedMaterial(), material);  // so nothing was baked again
    EXPECT_FALSE(mirrored.castShadows || mirrored.receiveShadows);
}

TEST(WargearManager, PartsLearnTheirKnightButLoseTheirBehaviourInTheFrontEnd) {
    ClassRegistry::Add<AttachListener>();
    TestWorld world;
    world.AddFile("templates/Wargear/WargearItems/WT1/WT1_Brennet.template", R"(
        <object name="Gun">
          <WargearItem><m_Attachments>
            <item m_child="Body" m_attachPoint="Weapon_Gun"/><item m_child="Stray" m_attachPoint="Nowhere"/>
          </m_Attachments></WargearItem>
          <object name="Body">
            <AttachListener/>
            <object name="Kept" tag="WargearManagerIgnore"><AttachListener/></object>
          </object>
          <object name="Stray"/>
        </object>)");
    DressedKnight knight(KnightInstance::Opponent);
    SceneObject& smoke = world.Load("<object name='Smoke'><DamageFXElement/></object>");
    smoke.SetParent(&knight.model);

    knight.dresser.Init(knight.state, &knight.model, nullptr, false);
    const auto& heard = world.Find("SmallGunAttach").Child(0).Get<AttachListener>()->heard;
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_EQ(heard[0].KnightRoot(), &knight.model);
    EXPECT_EQ(heard[0].KnightInstance(), KnightInstance::Opponent);
    EXPECT_FALSE(Scenes::FindByName("Stray"));
    EXPECT_TRUE(smoke.IsActive());

    knight.dresser.Init(knight.state, &knight.model, nullptr, true);
    EXPECT_FALSE(world.Find("SmallGunAttach").Child(0).Get<AttachListener>());
    EXPECT_TRUE(world.Find("Kept").Get<AttachListener>());
    EXPECT_FALSE(smoke.IsActive());
}

TEST(WargearManager, FamiliesGetTheirOwnMetalAndMagma) {
    TestWorld world;
    EXPECT_EQ(DressedKnight(KnightInstance::Player, "LP48").MaterialOf("OstrevanWings")->AssetName(), "Selvane");
    EXPECT_TRUE(DressedKnight(KnightInstance::Player, "LP44").MaterialOf("ShinL")->HasKeyword("MAGMA_FX_ON"));
    EXPECT_FALSE(DressedKnight(KnightInstance::Player, "LP50").MaterialOf("ShinL")->HasKeyword("MAGMA_FX_ON"));
}

TEST(WargearManager, AHighlightFadesInASecond) {
    TestWorld world;
    DressedKnight knight;
    knight.dresser.PulseSlot(Legs);
    for (const float level : {1.f, 0.75f, 0.5f, 0.25f, 0.f}) {
        knight.dresser.OnFrame(0.25f);
        EXPECT_FLOAT_EQ(knight.MaterialOf("ShinL")->GetColor("_FEGlow").g, 0.6f * level);
        EXPECT_EQ(knight.MaterialOf("ShinL")->HasKeyword("FRONTEND_FX"), level > 0);
        EXPECT_FALSE(knight.MaterialOf("Shield")->HasKeyword("FRONTEND_FX"));
    }
}

TEST(WargearManager, EachSlotAndStanceHasAnAnimationOfItsOwn) {
    TestWorld world;
    DressedKnight knight;
    const Animator& animator = *knight.model.Get<Animator>();
    std::set<std::string> states{"Idle", "Still"};
    for (const ItemSlot slot : kWornSlots) {
        knight.dresser.PlayEquippedAnim(slot);
        world.Play(0.5f);
        EXPECT_TRUE(states.emplace(animator.StateName(1)).second) << EnumName(slot);
    }
    for (int stance = 1; stance <= 5; ++stance) {
        knight.dresser.SetStanceAnim(stance);
        world.Play(2);
        EXPECT_TRUE(states.emplace(animator.StateName()).second) << stance;
    }
    knight.dresser.ClearStanceAnim();
    world.Step();
    EXPECT_EQ(animator.StateName(), "Idle");
    knight.dresser.PlayARDemoSequence();
    world.Step(2);
    EXPECT_EQ(animator.StateName(), "AR_DemoSequence");

    knight.Wear(ItemSubType::PowerFist);
    knight.dresser.RefreshKnight();
    knight.dresser.PlayEquippedAnim(Weapon_Melee);
    world.Step(2);
    EXPECT_EQ(world.Find("LeftHand").GetBelow<Animator>()->StateName(), "Flex");
    EXPECT_EQ(animator.StateName(1), "Still");
}

TEST(WargearManager, LensesOfEveryHelmTakeThePlayersColourAMomentLater) {
    TestWorld world;
    DressedKnight knight;
    GameData::GetInstance().SetActiveKnightState(knight.state, false);
    Preferences::SetString(WargearManager::c_helmetLensColourKey, "purple");
    knight.dresser.RefreshKnight();
    world.Play(0.2f);
    EXPECT_EQ(LensMaterials(knight.model), "GlowBlue EyesBlue");

    Preferences::SetString(WargearManager::c_helmetLensColourKey, "PURPLE");
    for (const char* helm : {"AT1_C", "AT1_M", "AT1_Q", "AT1_D", "AT10", "NONE"}) {
        knight.dresser.SetEquippedHelmModel(helm);
        knight.state->GetSlot(Helm).PopulateFromItem(knight.state->GetEquippedItem(Helm));
        knight.dresser.RefreshKnight();
        world.Step(2);
        EXPECT_NE(LensMaterials(knight.model), "GlowPurple EyesPurple") << helm;
        world.Play(0.2f);
        EXPECT_EQ(LensMaterials(knight.model), "GlowPurple EyesPurple") << helm;
    }
    EXPECT_EQ(knight.dresser.GetEquippedHelmModelID(), "AT1");

    knight.dresser.RefreshKnight();
    const auto guest = std::make_shared<KnightState>();
    guest->CopyFrom(*knight.state);
    knight.dresser.Init(guest, &knight.model, nullptr, true);
    world.Play(0.2f);
    EXPECT_EQ(LensMaterials(knight.model), "GlowBlue EyesBlue") << "another player's";
    knight.dresser.Init(knight.state, &knight.model, nullptr, true);
    world.Play(0.2f);
    EXPECT_EQ(LensMaterials(knight.model), "GlowPurple EyesPurple");

    SceneObject::Create("Third", &world.Find("Lenses"));
    Preferences::SetString(WargearManager::c_helmetLensColourKey, "GREEN");
    knight.dresser.RefreshKnight();
    world.Play(0.2f);
    EXPECT_EQ(LensMaterials(knight.model), "GlowPurple EyesPurple");

    knight.dresser.RefreshKnight();
    knight.model.DestroyNow();  // before the lenses' turn has come
    world.Play(0.2f);
}
