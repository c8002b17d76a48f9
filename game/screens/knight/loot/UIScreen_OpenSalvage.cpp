#include "game/screens/knight/loot/UIScreen_OpenSalvage.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/canvas/RawImage.h"
#include "engine/canvas/UIRect.h"
#include "engine/core/SharedRandom.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/input/Input.h"
#include "engine/render/BloomEffect.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Screen.h"
#include "engine/render/ShaderValues.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/ZRMath.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/foundation/runtime/tweeners/ZRTweener.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/gamedata/rewards/RewardKinds.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/gamedata/rewards/SupplyDrop.h"
#include "game/gamedata/rewards/SupplyRun.h"
#include "game/hud/InGameUIBackground.h"
#include "game/hud/InGameUIBanners.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/look/WargearManager.h"
#include "game/liveops/guidance/ZRInterventionSystem.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/liveops/quests/QuestsNPC.h"
#include "game/online/facade/ServerRewardManager.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/cameras/OffCenterProjection.h"
#include "game/presentation/input/Haptics.h"
#include "game/presentation/rendering/PerformanceManager.h"
#include "game/screens/knight/loot/AnimatedCrate.h"
#include "game/screens/knight/loot/OpeningCratePanel.h"
#include "game/screens/knight/loot/UIScreen_SupplyRun.h"
#include "game/screens/knight/wargear/InventoryItemListEntry.h"
#include "game/screens/knight/wargear/WargearItemInfoPanel.h"
#include "game/screens/mission/rewards/RewardItemListEntry.h"
#include "game/screens/mission/rewards/UIRewardView.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/Global.h"
#include "game/shell/widgets/UICurrencyBar.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/screens/UINavButton.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "game/ui/widgets/UIScrollRectFocus.h"

namespace open_salvage {

constexpr Vec3 kBetweenCrates{17.5f, 0, 10.5f};  // metres
constexpr float kBringOnTime = 0.5f;             // seconds
constexpr float kPauseAfterCrate = 0.5f;

constexpr int kFramesBeforeShow = 3;  // active ones, in which the game is saved and the pools are filled

constexpr float kSpeedUp = 10;  // per second
constexpr float kSpeedThatShowsIcon = 1.5f;

constexpr float kCameraRate = 1.65f;  // moves per second
constexpr float kFadeRate = 3;        // per second
constexpr float kSlideAway = 1.2f;    // picture heights
constexpr float kScanlineSpeed = 0.65f;

constexpr int kCarrierReturnDelay = 60;  // frames

struct Look {
    CrateModelType type;
    bool worthWatching = false;  // it can't be hurried past
};

Look LookOf(ItemQuality quality) {
    switch (quality) {
    case ItemQuality::Reinforced: return {CrateModelType::Green};
    case ItemQuality::Superior: return {CrateModelType::Blue};
    case ItemQuality::Masterwork: return {CrateModelType::Purple, true};
    case ItemQuality::Artifact: return {CrateModelType::Orange, true};
    case ItemQuality::Mythical: return {CrateModelType::Red, true};
    default: return {CrateModelType::White};
    }
}

Look LookOf(const RewardInstance& reward) {
    if (reward.GetInstanceData<RewardInstanceDataConsumable>()) return {CrateModelType::Consumable};
    if (reward.GetInstanceData<RewardInstanceDataVIPToken>()) return {CrateModelType::VIPToken};
    if (reward.GetInstanceData<RewardInstanceDataCollectableToken>()) return {CrateModelType::Orange};
    if (const auto* currency = reward.GetInstanceData<RewardInstanceDataCurrency>()) {
        if (currency->m_curType == ECurrencyType::Soft) return {CrateModelType::Ore};
        if (currency->m_curType == ECurrencyType::Hard) return {CrateModelType::Gold};
        if (currency->m_curType == ECurrencyType::ValourMedal) return {CrateModelType::ValourMedal};
    }
    return {CrateModelType::White};
}

bool LeadsTo(std::string_view screen) {
    const ZRUIScreen* next = ZRUIScreenManager::GetInstance().GetNextScreen();
    return next && next->GetName() == screen;
}

// Once the crates cover the place where the carrier stands.
Routine SendCarrierBack() {
    co_await Wait::Frames(kCarrierReturnDelay);
    FrontEnd* frontEnd = FrontEnd::GetInstance();
    if (Animator* carrier = frontEnd ? frontEnd->GetValourCrateBringingAnim() : nullptr) carrier->SetTrigger("Reset");
}

}  // namespace open_salvage

void UIScreen_OpenSalvage::Describe(Fields<UIScreen_OpenSalvage>& f) {
    f.Base<UIScreen>();
    FIELD(m_title).Required();
    FIELD(m_continueButton).Required();
    FIELD(m_itemEntryTemplate).Required();
    FIELD(m_rewardEntryTemplate).Required();
    FIELD(m_openingCratePanel).Required();
    FIELD(m_listParent).Required();
    FIELD(m_crateSceneRoot).Required();
    FIELD(m_crateSpawningParent).Required();
    FIELD(m_crateCamera).Required();
    FIELD(m_crateProjection).Required();
    FIELD(m_crateView).Required();
    FIELD(m_crateTemplate).Required();
    FIELD(m_valourChestTemplate).Required();
    FIELD(m_scrollFocus).Required();
    FIELD(m_selectedItemInfo).Required();
    FIELD(m_lootBoosterPanel).Required();
    FIELD(m_lootBoosterTweener).Required();
    FIELD(m_fastForwardIcon).Required();
    FIELD(m_maxSpeed);
    OPERATION(ContinueButtonPressed);
}

// Coming and going

bool UIScreen_OpenSalvage::EnterSalvageScreen(std::string_view destination, const ItemPtr& itemToEquip,
                                              std::string_view source) {
    using Screens = ZRUIScreenManager;
    const Screens& screens = Screens::GetInstance();
    const GameData& data = GameData::GetInstance();
    if (!s_instance || screens.GetCurrentScreen() == s_instance || screens.GetNextScreen() == s_instance) return false;
    if (data.GetInventory().GetNumCrates() == 0 && data.GetRewardSystem().GetNumPendingRewards() == 0) return false;

    Screens::ActivateScreen(Screens::OPEN_SALVAGE_SCREEN_ID);
    // Screens refuse while a group is loading, and guidance may put a stop to it.
    if (screens.GetNextScreen() != s_instance) return false;

    UIScreen_OpenSalvage& screen = *s_instance;
    screen.m_destinationScreen = destination;
    screen.m_sourceScreen = source;
    screen.m_equipThisItem = itemToEquip;
    screen.m_title->SetText(GameText::Get(itemToEquip || source == Screens::CRAFTING_SCREEN_ID
                                              ? "STR_CRATESCREEN_TITLE_FROM_CRAFTING"
                                              : "STR_CRATESCREEN_TITLE"));
    return true;
}

bool UIScreen_OpenSalvage::IsNext() {
    return s_instance && ZRUIScreenManager::GetInstance().GetNextScreen() == s_instance;
}

void UIScreen_OpenSalvage::ContinueButtonPressed() {
    UICurrencyBar::EnableButtons(true);
    GameData::GetInstance().RequestSaveGame();

    const std::string destination = std::exchange(m_destinationScreen, {});
    if (destination.empty())
        ZRUIScreenManager::GoBackToPreviousScreen();
    else if (!m_sourceScreen.empty())
        ZRUIScreenManager::GoBackToScreen(destination);
    else
        ZRUIScreenManager::ActivateScreen(destination);

    ServerRewardManager& rewards = ServerRewardManager::GetInstance();
    if (rewards.BusyAwardingRewards()) rewards.FinishRewardingProcessNextPendingAward();
}

void UIScreen_OpenSalvage::ContinueTo(std::string_view screen) {
    m_destinationScreen = m_sourceScreen = screen;
    ContinueButtonPressed();
}

void UIScreen_OpenSalvage::Enter() {
    UIScreen::Enter();
    ClearList();
    m_cratesToOpen.clear();
    m_currentCrate = m_cameraTargetCrate = nullptr;
    m_crateIdx = 0;
    m_equippedSomething = false;
    m_speedScale = 1;
    m_fFade = 1;
    m_fScanlineScroll = 0;
    m_continueButton->SetInteractable(false);
    m_selectedItemInfo->Object().SetActive(false);
    m_lootBoosterPanel->SetActive(false);
    m_fastForwardIcon->SetActive(false);
    m_openingCratePanel->SetProgress(0);
    m_openingCratePanel->Object().SetActive(false);
    m_state = EState::Done;

    // Balances stand still first, so that each gain shows when its crate opens.
    UICurrencyBar* bar = UICurrencyBar::GetInstance();
    if (bar) {
        bar->PushLockedState();
        bar->LockDisplay(true, true, true);
    }
    GrantRewards();
    GrantItems();
    if (m_cratesToOpen.empty()) {  // by a way back, or with crates of which nothing can be made
        if (bar) bar->PopLockedState();
        return ContinueButtonPressed();
    }

    UICurrencyBar::EnableButtons(false);
    m_state = EState::Init;
    m_initFrameCount = 0;
    m_showLootBooster =
        !FrontEnd::GetInstance() && GameData::GetInstance().GetConsumables().IsCurrentlyActive(EConsumable::BoostLoot);
    m_lootBoosterPanel->SetActive(m_showLootBooster);
    m_lootBoosterTweener->Reset();

    PlaceCrates();
    FitToScreen();
    m_crateProjection->YOfs = 0;
    SetCameraTarget(m_cratesToOpen.front(), true);
    ShowCrateView(true);
    if (FrontEnd::GetInstance()) StopTheHangar();
}

void UIScreen_OpenSalvage::GrantRewards() {
    RewardSystem& system = GameData::GetInstance().GetRewardSystem();
    const RewardList pending = system.GetPendingRewards();
    for (const RewardPtr& reward : pending)
        if (reward->GetRewardDef())
            m_cratesToOpen.emplace_back(reward, nullptr, reward->GetCrateType() == ItemCrateType::ValourChest);
    for (const RewardPtr& reward : pending) system.OpenPendingReward(reward);
}

void UIScreen_OpenSalvage::GrantItems() {
    Inventory& inventory = GameData::GetInstance().GetInventory();
    for (const ItemPtr& crate : inventory.GetAllCrates()) {
        const bool isValourChest = crate->GetCrateType() == ItemCrateType::ValourChest;
        if (const ItemPtr item = inventory.CreateItemFromCrate(crate))
            m_cratesToOpen.emplace_back(nullptr, item, isValourChest);
    }
    // The first of its slot is worn at once, but while others lie there in crates, none is the first.
    for (const CrateToOpen& crate : m_cratesToOpen)
        if (crate.m_item && !inventory.GetEquippedItem(crate.m_item->GetSlot()))
            inventory.EquipBestItem(crate.m_item->GetSlot(), ItemSubType::None);
}

void UIScreen_OpenSalvage::PlaceCrates() {
    for (size_t i = 0; i < m_cratesToOpen.size(); ++i) {
        CrateToOpen& crate = m_cratesToOpen[i];
        const float side = SharedRandom::Range(0.f, 1.f) > 0.5f ? -1.f : 1.f;
        crate.m_spawnPos = open_salvage::kBetweenCrates * static_cast<float>(i);
        crate.m_rot0 = side * SharedRandom::Range(30.f, 35.f);
        crate.m_rot1 = side * SharedRandom::Range(-15.f, -5.f);
    }
}

void UIScreen_OpenSalvage::StopTheHangar() {
    Time::SetScale(0);
    if (InGameUIBanners* banners = InGameUIBanners::GetInstance())
        banners->SetBannerMode(InGameUIBanners::BannerMode::Off);
    if (InGameUIBackground* backdrop = InGameUIBackground::GetInstance()) backdrop->FadeIn();
    if (m_sourceScreen == ZRUIScreenManager::SALVAGE_RUN_SCREEN_ID &&
        UIScreen_SupplyRun::GetCurrentMode() == SingleCrateScreen::ValourCrates)
        FrontEnd::GetInstance()->StartRoutine(open_salvage::SendCarrierBack());
}

void UIScreen_OpenSalvage::BeginExit(ZRUIScreenActivate) {
    SendFiguresAway();  // while the crates still cover them
}

void UIScreen_OpenSalvage::Exit() {
    if (!m_cratesToOpen.empty() && FrontEnd::GetInstance()) {
        Time::SetScale(1);
        if (InGameUIBackground* backdrop = InGameUIBackground::GetInstance()) backdrop->FadeOut();
    }
    for (SceneObject* crate : std::vector(m_crateSpawningParent->Children())) ZRPoolManager::ReturnToPool(*crate);
    ClearList();
    m_cratesToOpen.clear();
    m_currentCrate = m_cameraTargetCrate = nullptr;
    ShowCrateView(false);
    SendFiguresAway();  // again: another page may have overtaken the one that they stayed for
    CloseRooms();
}

// What stayed behind the crates stays on for whoever goes back to it, and for nobody else.
void UIScreen_OpenSalvage::SendFiguresAway() {
    FrontEnd* frontEnd = FrontEnd::GetInstance();
    if (!frontEnd) return;
    QuestsNPC* quartermaster = frontEnd->GetQuestsNPC();
    if (quartermaster && !open_salvage::LeadsTo("Quests")) quartermaster->Object().SetActive(false);
    if (!open_salvage::LeadsTo(ZRUIScreenManager::SALVAGE_RUN_SCREEN_ID)) frontEnd->ToggleValourChestRoot(false);
}

// The same for what has a room of its own. The camera is in there until the next page comes.
void UIScreen_OpenSalvage::CloseRooms() {
    const FrontEnd* frontEnd = FrontEnd::GetInstance();
    if (!frontEnd) return;
    SupplyDrop* drops = frontEnd->GetSupplyDrops();
    if (drops && !open_salvage::LeadsTo(ZRUIScreenManager::SUPPLY_DROPS_SCREEN_ID)) drops->Close();
    SupplyRun* globe = frontEnd->GetSupplyRun();
    if (globe && !open_salvage::LeadsTo(ZRUIScreenManager::SALVAGE_RUN_SCREEN_ID)) globe->Object().SetActive(false);
}

void UIScreen_OpenSalvage::ClearList() {
    const SceneObject* stay[] = {&m_itemEntryTemplate->Object(), &m_rewardEntryTemplate->Object(),
                                 &m_openingCratePanel->Object()};
    for (SceneObject* row : std::vector(m_listParent->Children())) {
        if (std::ranges::count(stay, row))
            row->SetActive(false);
        else
            row->Destroy();
    }
}

void UIScreen_OpenSalvage::FitToScreen() {
    const float narrowness = Math::InverseLerp(16 / 9.f, 4 / 3.f, Screen::Aspect());
    m_fCameraXOfs = Math::Lerp(0.135f, 0.17f, narrowness);
    m_fCameraZoom = Math::Lerp(1.f, 0.8f, narrowness);
    m_crateProjection->XOfs = m_fCameraXOfs;
    m_crateProjection->Zoom = m_fCameraZoom;

    // The column ends where the currency bar does. Only its anchors are free: the rest is the tweeners'.
    const UICurrencyBar* bar = UICurrencyBar::GetInstance();
    const float right = 1 - (bar ? bar->GetRightInset() / UIRect::Of(Object()).Width() : 0);
    for (const SceneObject* part : {&m_scrollFocus->Object(), &m_continueButton->Object()})
        if (UIRect& rect = *part->Get<UIRect>(); rect.AnchorMax().x != right)
            rect.SetAnchors({right, 0}, {right, rect.AnchorMax().y});
}

void UIScreen_OpenSalvage::ShowCrateView(bool shown) {
    m_crateSceneRoot->SetActive(shown);
    m_crateCamera->Object().Get<BloomEffect>()->SetEnabled(PerformanceManager::BloomEnabled(true));
    if (shown) return UpdateCrateView();  // before it draws, or it would draw over what fades out
    SetPicture(nullptr);
    SpareWhatIsCovered(false);
}

// The frame

void UIScreen_OpenSalvage::Process(float) {
    if (m_cratesToOpen.empty()) return;
    const float dt = RealTime::deltaTime();
    FitToScreen();  // the window may change its shape
    UpdateCrateView();
    UpdateFadeOut(dt);
    UpdateFastForward(dt);
    Step(dt);
    TurnCrate();
    UpdateCamera(dt * m_speedScale);
    m_fScanlineScroll -= open_salvage::kScanlineSpeed * Time::UnscaledDelta() * m_speedScale;
    Graphics::Globals().SetFloat("_ScanlineScroll", m_fScanlineScroll);
}

void UIScreen_OpenSalvage::UpdateFadeOut(float dt) {
    if (GetState() != ZRUIScreenState::FadingOut) return;
    m_fFade = std::max(0.f, m_fFade - open_salvage::kFadeRate * dt);
    m_crateProjection->YOfs = (1 - ZRMath::EaseIn(m_fFade)) * open_salvage::kSlideAway;
}

void UIScreen_OpenSalvage::UpdateFastForward(float dt) {
    const bool held = Input::IsHeld(MouseButton::Left) || Input::IsHeld(Key::Return) || Input::IsHeld(PadButton::A);
    if (!held) m_stopFastForwardForEpicCrate = false;
    const bool hurry = held && m_state != EState::Done && !m_stopFastForwardForEpicCrate;
    const float step = open_salvage::kSpeedUp * dt;
    m_speedScale = hurry ? std::min(m_speedScale + step, m_maxSpeed) : std::max(m_speedScale - step, 1.f);
    m_fastForwardIcon->SetActive(m_speedScale > open_salvage::kSpeedThatShowsIcon);
}

void UIScreen_OpenSalvage::Step(float dt) {
    switch (m_state) {
    case EState::Init: StepInit(); break;
    case EState::SpawnCrate: SpawnNextCrate(); break;
    case EState::BringOnCrate:
        m_stateTimer -= dt * m_speedScale;
        m_scrollFocus->SetSelectedItem(&m_openingCratePanel->Object(), false);
        if (m_stateTimer <= 0) {
            m_state = EState::OpenCrate;
            m_currentCrate->m_crateScript->Play();
        }
        m_currentCrate->m_crateScript->SetSpeedScale(m_speedScale);
        break;
    case EState::OpenCrate: StepOpening(); break;
    case EState::MoveToNextCrate:
        m_stateTimer -= dt * m_speedScale;
        if (m_stateTimer <= 0) m_state = EState::SpawnCrate;
        break;
    case EState::Done: break;
    }
}

void UIScreen_OpenSalvage::StepInit() {
    if (GetState() != ZRUIScreenState::Active) return;
    if (m_initFrameCount == 0) {
        GameData::GetInstance().SaveGameNow();
        const auto chests = static_cast<int>(std::ranges::count_if(m_cratesToOpen, &CrateToOpen::m_isValourChest));
        ZRPoolManager::InitPool(*m_crateTemplate, static_cast<int>(m_cratesToOpen.size()) - chests);
        ZRPoolManager::InitPool(*m_valourChestTemplate, chests);
    }
    if (m_initFrameCount == open_salvage::kFramesBeforeShow) {
        if (std::exchange(m_showLootBooster, false)) m_lootBoosterTweener->Play(true);
        m_state = EState::SpawnCrate;
    }
    ++m_initFrameCount;
}

void UIScreen_OpenSalvage::SpawnNextCrate() {
    if (m_crateIdx >= std::ssize(m_cratesToOpen)) return Finish();
    CrateToOpen& crate = m_cratesToOpen[m_crateIdx++];
    m_currentCrate = &crate;
    crate.m_listEntry = CreateListEntry(crate);
    m_openingCratePanel->Object().SetSiblingIndex(0);
    m_openingCratePanel->SetProgress(0);
    m_openingCratePanel->Object().SetActive(true);
    SpawnCrate(crate);
    SetCameraTarget(crate, false);
    m_state = EState::BringOnCrate;
    m_stateTimer = open_salvage::kBringOnTime;
    crate.m_crateScript->SetSpeedScale(m_speedScale);
}

void UIScreen_OpenSalvage::StepOpening() {
    CrateToOpen& crate = *m_currentCrate;
    crate.m_normalizedAnimTime = crate.m_crateScript->GetOpeningProgress();
    m_openingCratePanel->SetProgress(crate.m_normalizedAnimTime);
    if (crate.m_normalizedAnimTime >= 1) {
        OnCrateOpened(crate);
        m_state = EState::MoveToNextCrate;
        m_stateTimer = open_salvage::kPauseAfterCrate;
    }
    crate.m_crateScript->SetSpeedScale(m_speedScale);
}

void UIScreen_OpenSalvage::OnCrateOpened(CrateToOpen& crate) {
    m_openingCratePanel->Object().SetActive(false);
    crate.m_listEntry->SetSiblingIndex(0);
    crate.m_listEntry->SetActive(true);

    const auto* currency = CurrencyOf(crate.m_reward);
    if (UICurrencyBar* bar = UICurrencyBar::GetInstance(); bar && currency)
        bar->RevealCurrency(currency->m_curType, currency->m_count);
    GameData& data = GameData::GetInstance();
    data.GetQuestSystem().HandleQuestEvent(EQuestEvent::OpenCrate);

    if (crate.m_item && crate.m_item == m_equipThisItem) {
        data.GetInventory().EquipByChoice(std::exchange(m_equipThisItem, nullptr));
        m_equippedSomething = true;
    }
    if (Haptics* haptics = Haptics::Instance()) haptics->TriggerNotification(Haptics::NotificationTypes::Success);
}

void UIScreen_OpenSalvage::Finish() {
    m_state = EState::Done;
    if (!Global::IsInGame() && m_equippedSomething) WargearManagers::Get(KnightInstance::Player).RefreshKnight();
    ZRInterventionSystem::Refresh();
    if (UICurrencyBar* bar = UICurrencyBar::GetInstance()) bar->PopLockedState();
    UIActions::ThrowInventoryCapDialogIfStatusWorsened();
    m_continueButton->SetInteractable(true);
}

// Crates and their rows

// Hidden until its crate is open.
SceneObject* UIScreen_OpenSalvage::CreateListEntry(const CrateToOpen& crate) {
    const CopyOptions inList{.parent = m_listParent};
    SceneObject* row = nullptr;
    if (crate.m_reward) {
        UIRewardView& entry = CopyOf(*m_rewardEntryTemplate, inList);
        entry.ShowReward(crate.m_reward.get());
        row = &entry.Object();
    } else {
        InventoryItemListEntry& entry = CopyOf(*m_itemEntryTemplate, inList);
        const ItemPtr worn = GameData::GetInstance().GetInventory().GetEquippedItem(crate.m_item->GetSlot());
        entry.ShowItem(crate.m_item, worn, InventoryItemListMode::Rewards, false);
        row = &entry.Object();
    }
    row->SetActive(false);
    return row;
}

void UIScreen_OpenSalvage::SpawnCrate(CrateToOpen& crate) {
    const SceneObject& source = crate.m_isValourChest ? *m_valourChestTemplate : *m_crateTemplate;
    SceneObject& object =
        ZRPoolManager::AllocFromPool(source, m_crateSpawningParent, crate.m_spawnPos, crate.m_spawnOrient);
    object.SetLocalScale(Vec3(1));
    crate.m_crateInstance = &object;
    crate.m_crateScript = object.Get<AnimatedCrate>();

    const open_salvage::Look look =
        crate.m_item ? open_salvage::LookOf(crate.m_item->GetQuality()) : open_salvage::LookOf(*crate.m_reward);
    if (look.worthWatching) m_stopFastForwardForEpicCrate = true;
    crate.m_crateScript->Init(look.type);
    if (crate.m_item)
        crate.m_crateScript->SetContentsWargear(*crate.m_item);
    else
        crate.m_crateScript->SetContentsReward(*crate.m_reward);
}

void UIScreen_OpenSalvage::TurnCrate() {
    if (!m_cameraTargetCrate || !m_cameraTargetCrate->m_crateInstance) return;
    const CrateToOpen& crate = *m_cameraTargetCrate;
    const float yaw = Math::Lerp(crate.m_rot0, crate.m_rot1, Math::SmoothStep(0, 1, crate.m_normalizedAnimTime));
    crate.m_crateInstance->SetLocalRotation(Math::AngleAxis(yaw, Math::kUp));
}

void UIScreen_OpenSalvage::OnListItemPressed(const InventoryItemListEntry* wargear, const RewardItemListEntry* reward) {
    if (m_state != EState::Done) return ZRAudio::PlayUIButtonSound(EUIButtonAudio::Denied);
    ZRAudio::PlayUIButtonSound(EUIButtonAudio::Select);

    CrateToOpen* pressed = nullptr;
    for (CrateToOpen& crate : m_cratesToOpen) {
        const SceneObject* row = crate.m_listEntry;
        if (row && ((wargear && row == &wargear->Object()) || (reward && row == &reward->Object()))) pressed = &crate;
    }
    if (!pressed) return;
    SetCameraTarget(*pressed, false);
    ShowItemDetails(*pressed);
    m_lootBoosterPanel->SetActive(false);
}

void UIScreen_OpenSalvage::ShowItemDetails(const CrateToOpen& crate) {
    m_selectedItemInfo->Object().SetActive(crate.m_item != nullptr);
    if (crate.m_item) m_selectedItemInfo->ShowItem(crate.m_item, WargearItemInfoPanel::TitleModes::SlotName);
}

// The camera

void UIScreen_OpenSalvage::SetCameraTarget(CrateToOpen& crate, bool firstTimeSet) {
    if (&crate == m_cameraTargetCrate && !firstTimeSet) return;
    m_cameraTargetCrate = &crate;
    m_destCam = GoalOf(crate);
    if (firstTimeSet) m_cam = m_destCam;
    m_srcCam = m_cam;
    m_camLerpTimer = 1;
}

// It draws back as the crate opens.
UIScreen_OpenSalvage::CameraView UIScreen_OpenSalvage::GoalOf(const CrateToOpen& crate) const {
    const float open = Math::SmoothStep(0, 1, crate.m_normalizedAnimTime);
    const float distance = Math::Lerp(22.f, 27.f, open);  // all in metres
    const float height = Math::Lerp(10.f, 12.f, open);
    const float lookHeight = Math::Lerp(3.75f, 4.25f, open);
    const Vec3 lookAt = crate.m_spawnPos + Vec3(0, lookHeight, 0);
    return {lookAt - crate.m_spawnOrient * Math::kForward * distance + Vec3(0, height, 0), lookAt};
}

void UIScreen_OpenSalvage::UpdateCamera(float dt) {
    if (!m_cameraTargetCrate) return;
    m_destCam = GoalOf(*m_cameraTargetCrate);
    m_camLerpTimer = std::max(0.f, m_camLerpTimer - open_salvage::kCameraRate * dt);
    const float way = Math::SmoothStep(0, 1, 1 - m_camLerpTimer);
    m_cam = {Math::Lerp(m_srcCam.position, m_destCam.position, way),
             Math::Lerp(m_srcCam.lookAt, m_destCam.lookAt, way)};

    const AnimatedCrate* crate = m_cameraTargetCrate->m_crateScript;
    const Vec3 shake = Math::kUp * (crate ? crate->GetGroundShake() : 0);
    const Vec3 position = m_crateSpawningParent->PointToWorld(m_cam.position + shake);
    const Vec3 lookAt = m_crateSpawningParent->PointToWorld(m_cam.lookAt + shake);
    m_crateCamera->Object().SetPlace(position, Math::LookRotation(lookAt - position));
}

// The crates are drawn straight onto the screen, under the page, and what they cover needs no drawing. Only to fade in
// and out are they a picture on the page, which without a graphics card costs as much again as all that is in it.
void UIScreen_OpenSalvage::UpdateCrateView() {
    const bool covers = GetState() == ZRUIScreenState::Active;
    SpareWhatIsCovered(covers);
    if (covers) return SetPicture(nullptr);

    const glm::ivec2 size(PerformanceManager::GetNativeResolutionX(), PerformanceManager::GetNativeResolutionY());
    const std::shared_ptr<RenderTexture>& picture = m_crateCamera->target;
    if (!picture || picture->Size() != Vec2(size))
        SetPicture(RenderTexture::Create({.width = size.x, .height = size.y, .depth = true}));
}

void UIScreen_OpenSalvage::SpareWhatIsCovered(bool covered) {
    if (const FrontEnd* frontEnd = FrontEnd::GetInstance(); frontEnd && frontEnd->Get3DCamera())
        frontEnd->Get3DCamera()->SetEnabled(!covered);
    if (InGameUIBackground* backdrop = InGameUIBackground::GetInstance()) backdrop->SetCovered(covered);
}

void UIScreen_OpenSalvage::SetPicture(std::shared_ptr<RenderTexture> picture) {
    m_crateView->SetEnabled(picture != nullptr);
    m_crateView->SetTexture(picture);
    m_crateCamera->target = std::move(picture);
}
