#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/core/Signal.h"
#include "engine/scene/Routine.h"
#include "game/gamedata/rewards/RewardInstance.h"
#include "game/gamedata/rewards/SupplyDropCrate.h"

class Light;
class RewardSet;
class SoundSource;
class SupplyDropLight;
struct PremiumCrate;

// Supply drops, the premium crates. The static operations are their rules and need no scene. The component is the
// hangar in which they are sold: four bays in a row, the last of which holds the orange or the red crate.
class SupplyDrop final : public Component {
public:
    enum class ECrate { None, Green, Blue, Purple, VIP, Red };
    friend ENUM_NAMES(ECrate, None, Green, Blue, Purple, VIP, Red);

    static void Describe(Fields<SupplyDrop>& f);

    // What is on offer.
    static bool IsFTUECompleted();  // the first crate was bought; free drops and collection tokens wait for that
    static std::vector<const PremiumCrate*> GetAvailableCrates();  // unlocked and for sale, in the data's order
    static bool IsAnyCrateAvailable();
    static bool IsSupplyDropAvailable();  // and the inventory has room
    static bool IsUsePreferentialRates();
    static const PremiumCrate* GetFreePremiumCrate(const PremiumCrate& crate);
    static bool IsFirstPremiumCrateFree(const PremiumCrate& crate) { return GetFreePremiumCrate(crate) != nullptr; }
    static bool IsCosmeticsRewardsAvailable(const PremiumCrate& crate);  // it can give one that is still locked
    static bool IsCosmeticRewardsAvailable(const RewardSet* set);
    static std::string GetCrateTitleStringID(ItemQuality quality);
    static std::string GetCrateTitle(ItemQuality quality);
    static std::string GetDescription(ItemQuality quality);

    // What a crate gives. The caller takes the price.
    static void AwardRewards(const PremiumCrate& premiumCrate, int packIndex, bool isFreeCrate);
    static RewardPtr GetGuaranteedItem(const PremiumCrate& crate);  // likelier where the player's gear is weak
    static RewardPtr CreateNewCollectableTokenReward(int type);

    // The crates of a pack that are still to be opened. A `position` is one in GetAvailableCrates.
    static int GetCratesToCollect();
    static bool IsCollectingCrates() { return GetCratesToCollect() > 0; }
    static int GetPurchasedPremiumCrateID();  // their present position; -1 for none
    static void SetCratesToCollect(int position, int amount);
    static void ReduceCratesToCollect(int position, int amount);  // ends every award, and so saves at once

    // The hangar.
    void OnEnter();
    void OnExit();
    void Close();                // unless it is: its light falls into the hall next door
    void CloseAndForgetFocus();  // shuts the bay at once
    void Reset();
    void SelectCrate(ECrate crate);
    void CollectCrate();  // opens the crate in focus, and then the crate-opening screen
    Signal<>& OnSalvageRefused() { return m_salvageRefused; }  // that screen did not open
    void SetUpCamera();
    SupplyDropCrate::EState GetCurrentCrateState() const;  // Closed without one in focus

    void OnFrame(float dt) override;

private:
    SupplyDropCrate* CrateOf(ECrate crate) const;
    SceneObject* CameraPointOf(ECrate crate) const;
    void Show(ECrate crate, bool shown) const;
    void OpenWithoutMove(ECrate crate);
    void MoveToBay(ECrate crate);
    void PutInLastBay(ECrate crate);  // when it belongs there
    void StartSwap(ECrate to);
    Routine SwapLastBay(ECrate to);
    void StartLightFade(ECrate to);
    Routine FadeLights(float orange, float red);

    Ref<SceneObject> m_cameraGreenCrate;  // where the camera's rig stands before each bay
    Ref<SceneObject> m_cameraBlueCrate;
    Ref<SceneObject> m_cameraPurpleCrate;
    Ref<SceneObject> m_cameraVIPCrate;
    Ref<Light> m_orangeLight;
    Ref<Light> m_redLight;
    float m_lightFadeSpeed = 2;  // intensity per second; a lit one has 20
    Ref<SceneObject> m_light;
    Ref<SoundSource> m_upgradeBeginSound;
    Ref<SoundSource> m_upgradeCompleteSound;
    std::array<Ref<SupplyDropCrate>, 5> m_crates;  // in the order of ECrate
    Ref<ClipPlayer> m_cameraAnimObj;               // the rig; its clips move it against its parent
    Ref<SceneObject> m_cameraFollow;
    Ref<SupplyDropLight> m_lightRotate;

    ECrate m_currentCrate = ECrate::None;
    Ref<SceneObject> m_currentCamera;  // the point that is being moved to
    bool m_selectingCrate = false;
    bool m_collectingCrate = false;
    RoutineHandle m_swap;
    RoutineHandle m_lightFade;
    Signal<> m_salvageRefused;
};
