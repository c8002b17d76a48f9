/*
 * Carries out the shared button actions for links, support mail, settings, scrapping and push
 * registration. Links come together in OpenStoreURL, which alone decides whether and where an
 * address opens, so the other link methods merely build the address. Settings are changed in place
 * in the saved game's data, then applied to the running audio or game features where that is
 * needed. Scrapping pays through GameData item by item, refreshes the inventory's limit status and
 * then announces the amount to the player and to analytics. State that must outlast a call lies in
 * GameData, apart from the one scrap listener, which is fetched through PerRun.
 */
#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <charconv>
#include <vector>

#include "engine/core/LetterCase.h"
#include "engine/core/PerRun.h"
#include "engine/core/Strings.h"
#include "engine/data/Fields.h"
#include "engine/platform/Device.h"
#include "engine/platform/Opener.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/Routine.h"
#include "engine/text/Utf8.h"
#include "game/foundation/data/Invariant.h"
#include "game/foundation/data/SaturatingAdd.h"
#include "game/foundation/data/ZRSettings.h"
#include "game/foundation/runtime/ZRInternet.h"
#include "game/foundation/text/GameText.h"
#include "game/foundation/text/ZRLanguages.h"
#include "game/foundation/text/ZRText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataNotifications.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/items/InventoryItem.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/mission/host/GameFeatures.h"
#include "game/online/calls/NManager.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/BackEndTime.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/presentation/audio/ExternalAudioHandler.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRMusic.h"
#include "game/screens/knight/wargear/UIScrapCompleteNotification.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsHelper.h"
#include "game/services/platform/PlatformServices.h"
#include "game/services/platform/ZRFacebook.h"
#include "game/services/platform/ZRGPGServicesManager.h"
#include "game/services/platform/ZRNotifications.h"
#include "game/services/platform/ZRRating.h"
#include "game/shell/dialogs/UIDialog_SoftNotifications.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/dialogs/ZRUINotificationManager.h"

namespace {

// Holds a single callback, so SetScrapWorstItemsCallback replaces the previous listener, and an
// empty function removes it.
struct ScrapListener {
    UIActions::ScrapWorstItemsCallback s_scrapWorstItemsCallback;
};

bool HasScheme(std::string_view address, std::string_view scheme) { return LowerCase(address).starts_with(scheme); }

// The lambda takes an unsigned char because std::iscntrl is undefined for negative values, which
// the bytes of non-ASCII UTF-8 text would give where char is signed.
bool HasControlCharacter(std::string_view text) {
    return std::ranges::any_of(text, [](unsigned char c) { return std::iscntrl(c); });
}

// Addresses also come from the server's news, and other schemes would start any program or open any file.
bool MayOpen(std::string_view address) {
    // Checked first, so that it also holds for addresses whose scheme is allowed. The soundtrack's
    // address has to match as a whole: with a query added it would be refused.
    if (HasControlCharacter(address)) return false;
    return HasScheme(address, "https://") || HasScheme(address, "market:") || address == UIActions::SoundtrackURL;
}

// Accepts exactly one recipient. Two @ signs give three parts and fail the size check, while
// "a@b,c" has two parts but fails on the comma. Refusing ?, & and : as well keeps further mail
// fields, such as a copy to someone else, from being smuggled into the address.
bool IsOneMailbox(std::string_view address) {
    const std::vector<std::string_view> halves = Strings::Split(address, '@');
    return halves.size() == 2 && !halves[0].empty() && !halves[1].empty() && !HasControlCharacter(address) &&
           address.find_first_of(" ,;:?&<>") == std::string_view::npos;
}

// Inserts the pair before any fragment, since whatever follows # is not sent to the server. With
// key r and value 5, "page?x=1#top" becomes "page?x=1&r=5#top", and plain "page" becomes
// "page?r=5". The value goes in unescaped, which suits the number and the enum name that the
// callers pass.
std::string WithQueryValue(std::string_view address, std::string_view key, const auto& value) {
    const std::string_view page = address.substr(0, address.find('#'));
    const char joint = page.find('?') == std::string_view::npos ? '?' : '&';
    return fmt::format("{}{}{}={}{}", page, joint, key, value, address.substr(page.size()));
}

// Works through the source one character at a time and never rereads its output, so the & of a new
// entity is not escaped again. Bytes of multi-byte UTF-8 characters match no case and pass through
// unchanged. Text that is already HTML must not be passed in, or its tags would show as text.
std::string EscapedForHtml(std::string_view text) {
    std::string html;
    for (const char c : text) {
        switch (c) {
        case '&': html += "&amp;"; break;
        case '<': html += "&lt;"; break;
        case '>': html += "&gt;"; break;
        case '"': html += "&quot;"; break;
        default: html += c;
        }
    }
    return html;
}

// The placeholders are filled by position, so a line added to the text needs its argument at the
// same place in the list. The line breaks are HTML, and CreateEmailInfoString scrambles the whole
// text, tags included, before it goes into the mail.
std::string SupportDiagnostics() {
    using Server = ServerSettingsInterface;
    return fmt::format(
        "backEndData: NManager.ActivationStatus: {}<br><br>"
        "BackEnd.IsNakamaLoggedIn: {}<br><br>"
        "FB.IsLoggedIn: {}<br><br>"
        "ZRInternet.IsConnected(): {}<br><br>"
        "ZRGPGServicesManager.IsAuthenticated: {}<br><br>"
        "ZRGPGServicesManager.GetLocalPlayerID: {}<br><br>"
        "Versions: Client: {}, RequiredClient: {}, Server: {}, LatestClient: {}<br><br>"
        "ServerSettings: Cached: {}, Server: {}, {}<br><br>",
        EnumName(NManager::GetActivationStatus()), Invariant::FormatBool(BackEnd::IfLoggedIn()),
        Invariant::FormatBool(ZRFacebook::IsLoggedIn()), Invariant::FormatBool(ZRInternet::IsConnected()),
        Invariant::FormatBool(ZRGPGServicesManager::GetInstance().IsAuthenticated()),
        ZRGPGServicesManager::GetInstance().GetLocalPlayerID(), ZRVersionNumber::GetCurrentVersionNumber().ToString(),
        Server::GetRequiredClientVersion().ToString(), Server::GetServerVersion().ToString(),
        Server::GetVersionNumber("LatestVersion").ToString(), Server::GetServerSettingsVersionLocal().ToString(),
        Server::GetServerSettingsVersionServer().ToString(), Server::GetCheckStatus());
}

void RecordOption(std::string_view option, std::string_view action) {
    Analytics::GetCastedInstance().RecordEvent_Options(option, action);
}

// Changes the setting through the reference, and the caller then applies the new value to the
// audio. The former level is not remembered: 0.4 goes to 0 and is recorded as "Disabled", and the
// next toggle sets whenOn, not 0.4.
void ToggleVolume(float& volume, float whenOn, std::string_view option) {
    volume = volume > 0 ? 0 : whenOn;
    GameData::GetInstance().RequestSaveGame();
    RecordOption(option, volume > 0 ? "Enabled" : "Disabled");
}

// Handles one currency per call: it queues a notification for the player and records the same
// amount as a sale.
void AnnounceScrap(const ZRDeltaDNAProducts& items, ECurrencyType currency, int amount) {
    ZRUINotificationManager::QueueEntry(std::make_unique<UIScrapCompleteNotificationData>(
        ZRUINotificationManager::GetListedNotification("UIScrapCompleteNotification"), currency, amount));
    Analytics::GetCastedInstance().RecordEvent_Transaction(
        AnalyticsHelper::CreateSaleTransaction("Scrapping", {}, items, currency, amount), false);
}

// Never the last of its kind: whoever scraps that one by hand is asked first.
ItemList FindWorstToScrap(GameData& data, int count) {
    Inventory& inventory = data.GetInventory();
    const GameDataCrafting& forge = data.GetCraftingData();
    ItemList chosen;
    // Asks for as many items as there are non-crates, not just count, because some are passed over
    // below and later ones must be able to take their place.
    for (const ItemPtr& item : forge.LeaveOutSlotItems(inventory.GetWorstItems(inventory.GetNumNonCrates()))) {
        // A count of zero or less ends the loop at once with an empty list. The list may also end
        // up shorter than count when too few items may go.
        if (std::ssize(chosen) >= count) break;
        const ItemSubType kind = item->GetSubType();
        // Worn items count as owned, so a worn item can be the one of its kind that remains. Items
        // left out for the forge's slots do not count.
        const auto owned = std::ssize(
            forge.LeaveOutSlotItems(inventory.GetItemListBySubType(kind, /*includeEquipped*/ true, /*sort*/ false)));
        // Subtracts those of this kind already chosen, since they are still in the inventory at
        // this point. With three owned, the first passes with 3 and the second with 2, but the
        // third is kept because only 1 would be left.
        if (owned - std::ranges::count(chosen, kind, &InventoryItem::GetSubType) > 1) chosen.push_back(item);
    }
    return chosen;
}

// The callback is taken by value so that it lives in the coroutine's frame during the wait; a
// reference could dangle by then.
Routine RequestValourCratesAfter(float delay, BackEnd::ValourCrateCallback callback) {
    co_await Wait::Seconds(delay);
    // The back end is looked up after the wait, as it may have gone or changed meanwhile. Without
    // one the request is dropped and the callback is not called.
    if (BackEnd* backEnd = BackEnd::GetInstance()) backEnd->RequestValourCrateData(std::move(callback));
}

}  // namespace

void UIActions::DescribeCommonActions(Fields<UIActions>& f) {
    OPERATION(OpenStoreURL);
    OPERATION(OpenASAppOnAppStore);
    OPERATION(OpenXJMoreGamesAppStore);
    OPERATION(OpenSoundtrackAppStore);
    OPERATION(OpeniBookAppStore);
    // A function pointer carries no default arguments, so the lambda supplies preventCaching =
    // false and leaves an operation with one text parameter. The unary plus turns the lambda into
    // a plain function pointer.
    f.Operation(
        "LinkOutToWebpage", +[](std::string_view address) { LinkOutToWebpage(address); });
    OPERATION(LinkOutToLocalisedWebpage);
    OPERATION(LinkOutToFAQ);
    OPERATION(ReviewGame);
    OPERATION(ContactCorvanite);
    OPERATION(ToggleMusic);
    OPERATION(ToggleSFX);
    OPERATION(ToggleVO);
    OPERATION(ToggleCombatDamageText);
    OPERATION(ToggleReceiveUpdates);
    OPERATION(CycleLanguage);
    OPERATION(CyclePerformance);
    OPERATION(RedeemCode);
    OPERATION(TakePhoto);
    OPERATION(RequestPermissionsToPublishAchievement);
    OPERATION(ClearDisplayNewFeatures);
    OPERATION(ResetGameData);
    OPERATION(ForceLoadGame);
    OPERATION(Debug_ForceClearProloguePlayedFlagTvos);
    OPERATION(ScrapWorstItemsFromInventory);
    OPERATION(ScrapXWorstItems);
    OPERATION(AcceptNotifications);
    OPERATION(JumpToiOSSettings);
}

// Every link method that takes or builds an address ends here, so a new kind of link needs its
// rule in MayOpen. Store addresses go to the system, other permitted ones to the web view.
void UIActions::OpenStoreURL(std::string_view address) {
    if (!MayOpen(address)) return Log::Warning(fmt::format("refused to open the address {:?}", address));
    // Compares only the beginning, so the query that LinkOutToFAQ has added does not keep its
    // address from reaching the screen.
    if (address.starts_with(FaqPageBaseURL)) return GoToScreen("WebPage");  // these pages come with the game
    Opener::Open(
        {HasScheme(address, "market:") ? Opener::Target::System : Opener::Target::WebView, std::string(address)});
}

void UIActions::LinkOutToWebpage(std::string_view address, bool preventCaching) {
    // The tick count differs from one moment to the next, so the page has an address that no cache
    // has stored yet.
    const std::string page = preventCaching
                                 ? WithQueryValue(address, "r", BackEndTime::GetCurrentSyncedUTCTime().Ticks())
                                 : std::string(address);
    // This check only keeps the log from reporting a visit that will not happen. OpenStoreURL
    // checks again and logs the refusal itself.
    if (MayOpen(page)) Log::Info("Accessing website: " + page);
    OpenStoreURL(page);
}

void UIActions::LinkOutToLocalisedWebpage(std::string_view address) {
    LinkOutToWebpage(WithQueryValue(address, "lang", EnumName(ZRLanguages::GetCurrentLanguage())));
}

void UIActions::ReviewGame() {
    Log::Info("Starting Review Game process... ");
    ZRRating::GetInstance().GoToAppStorePageToRate();
}

// An address that is not a single mailbox is logged and no mail is begun. In the body only the
// translated greeting is escaped, because CreateEmailInfoString already returns HTML.
void UIActions::ContactCorvanite(std::string_view supportAddress) {
    Log::Info("Starting Contact Corvanite process... ");
    if (!IsOneMailbox(supportAddress)) return Log::Warning(fmt::format("refused to write to {:?}", supportAddress));
    Opener::Open({.target = Opener::Target::EmailComposer,
                  .address = std::string(supportAddress),
                  .subject = ZRText::Get("TextBlock_Main", "STR_TELLUSWHATYOUTHINK"),
                  .body = EscapedForHtml(ZRText::Get("TextBlock_Main", "STR_ILOVETHISGAME")) + CreateEmailInfoString(),
                  .bodyIsHtml = true});
}

std::string UIActions::GetVersionID() { return ZRVersionNumber::GetCurrentVersionNumberStr(); }

// Without a login this gives a readable sentence instead of an id, so the result must not be used
// as a key.
std::string UIActions::GetPlayerID() {
    const BackEnd* backEnd = BackEnd::IfLoggedIn();
    return backEnd ? backEnd->NakamaUserID() : "Player Not Logged In";
}

std::string UIActions::CreateEmailInfoString() {
    return fmt::format(
        "<br><br><br><br>This information helps us diagnose problems:<br><br><br><br>"
        "PlayerID: {}<br><br>VersID: {}<br><br>DeviceID: {}<br><br>DeviceOS: {}<br><br>Data: {}<br><br><br><br>",
        EscapedForHtml(GetPlayerID()), EscapedForHtml(GetVersionID()), EscapedForHtml(Device::Facts().model),
        EscapedForHtml(Device::Facts().system),
        Obfuscate(SupportDiagnostics(), ZRSettings::GetInstance().SupportScrambleKey));
}

// XORs each unit of the text with the key bytes in turn, starting over when they run out. With key
// "0F10" the text "ABC" has the bytes 41 42 43, is combined with 0F 10 0F and gives "4E524C".
// Applying the same key to the decoded bytes restores them.
std::string UIActions::Obfuscate(std::string_view source, std::string_view key) {
    // There is at least one key byte, even for a key shorter than two digits, since the index
    // below is taken modulo their number. An odd last digit is ignored.
    std::vector<uint8_t> keyBytes(std::max<size_t>(1, key.size() / 2));  // 0 for a pair that is no number
    for (size_t i = 0; i < key.size() / 2; ++i)
        std::from_chars(key.data() + 2 * i, key.data() + 2 * i + 2, keyBytes[i], 16);

    std::string scrambled;
    const auto addUnit = [&](char32_t unit) {
        // Each unit appends two digits, so half the length so far is the index of the current
        // unit.
        scrambled +=
            fmt::format("{:02X}", keyBytes[scrambled.size() / 2 % keyBytes.size()] ^ static_cast<uint8_t>(unit));
    };
    // The format takes the low byte of each UTF-16 unit, so a surrogate pair gives two.
    constexpr char32_t kFirstPaired = 0x10000;
    for (const char32_t character : Utf8::Decode(source)) {
        // Adds the low byte of the high surrogate; the call below adds that of the low one, which
        // equals the character's own low byte. U+1F600 is the pair D83D DE00 and gives 3D, then
        // 00, before the key is applied.
        if (character >= kFirstPaired) addUnit((character - kFirstPaired) >> 10);
        addUnit(character);
    }
    return scrambled;
}

void UIActions::ToggleMusic() {
    // While other audio is playing, the game's music is silenced but the stored volume stays as it
    // was, so the player's choice is not lost. Nothing is saved in this case.
    if (ExternalAudioHandler::Active()) {
        ZRMusic::SetMasterVolume(0);
        return RecordOption("Music", "Unavailable");
    }
    float& volume = GameData::GetInstance().GetSettings().MusicVolume;
    ToggleVolume(volume, GameDataSettings::kDefaultMusicVolume, "Music");
    ZRMusic::SetMasterVolume(volume);
}

void UIActions::ToggleSFX() {
    float& volume = GameData::GetInstance().GetSettings().SfxVolume;
    ToggleVolume(volume, 1, "SFX");
    ZRAudio::SetMasterVolume(volume);
    ZRAudio::MuteSoundEffects(volume == 0);
}

void UIActions::ToggleVO() {
    float& volume = GameData::GetInstance().GetSettings().VOVolume;
    ToggleVolume(volume, 1, "VO");
    // The setting has already been changed and its save requested by now, so a missing audio
    // instance costs only the immediate effect.
    if (ZRAudio* audio = ZRAudio::GetInstance()) audio->ToggleMuteTaggedAudioSources("VO", volume == 0);
}

void UIActions::ToggleCombatDamageText() {
    bool& enabled = GameData::GetInstance().GetSettings().CombatDamageTextEnabled;
    // Recorded before the flip, hence the reversed words: a value of true is about to become
    // "Disabled".
    RecordOption("Combat Damage Text", enabled ? "Disabled" : "Enabled");
    enabled = !enabled;
    GameFeatures::GetInstance().SetCombatDamageText(enabled);
    GameData::GetInstance().RequestSaveGame();
}

void UIActions::ToggleReceiveUpdates() {
    bool& receive = GameData::GetInstance().GetSettings().ReceiveUpdates;
    receive = !receive;
    GameData::GetInstance().RequestSaveGame();
}

void UIActions::CycleLanguage() {
    ZRLanguages::CycleSupportedLanguage();
    // Must follow the change of language, or the text on screen would be refreshed in the old one.
    GameText::RefreshAllTextInScene();
}

void UIActions::CyclePerformance() { Log::Info("Cycle performance setting... "); }

void UIActions::RedeemCode() { Log::Info("Starting Redeem Code process... "); }

void UIActions::TakePhoto() { Log::Info("Taking photo!"); }

void UIActions::ClearDisplayNewFeatures() { GameData::GetInstance().ClearDisplayNewFeatures(); }

void UIActions::ResetGameData() { GameData::GetInstance().ResetToDefaults(); }

void UIActions::ForceLoadGame(bool fromDialog) { GameData::GetInstance().LoadGame(false, fromDialog); }

void UIActions::Debug_ForceClearProloguePlayedFlagTvos() { Preferences::Delete("tvos_prologue_complete"); }

// Scraps one item chosen by the player. An item that is not in the inventory, or a worn one
// without a replacement, is left alone with no payment and no announcement.
void UIActions::ScrapItem(ItemPtr item) {
    GameData& data = GameData::GetInstance();
    Inventory& inventory = data.GetInventory();
    if (!std::ranges::count(inventory.GetAllItems(), item)) return;  // a second tap must not pay again
    if (item->IsEquipped()) {
        const ItemPtr replacement = inventory.FindBestReplacementItem(*item, data.GetCraftingData().GetAllSlotItems());
        if (!replacement) return;
        // The replacement is put on before the item is scrapped, so its place is not left empty.
        inventory.EquipByChoice(replacement);
    }
    ECurrencyType currency{};
    const int amount = data.ScrapItemForCurrency(item, currency);
    inventory.UpdateLimitStatus();  // what was shut for want of room opens at once
    AnnounceScrap(AnalyticsHelper::CreateProducts(ItemList{item}), currency, amount);
}

// Adds up the payments per currency, so a batch leads to at most one notification for each. Soft
// payments of 100 and 250 are announced once as 350, and a total of zero is not announced at all.
void UIActions::ScrapWorstItemsFromInventory(int count) {
    GameData& data = GameData::GetInstance();
    const ItemList items = FindWorstToScrap(data, count);
    const ZRDeltaDNAProducts products = AnalyticsHelper::CreateProducts(items);
    int soft = 0;
    int hard = 0;
    for (const ItemPtr& item : items) {
        ECurrencyType currency{};
        const int amount = data.ScrapItemForCurrency(item, currency);
        int& total = currency == ECurrencyType::Soft ? soft : hard;
        // The sum stops at the limit of int instead of overflowing, which would be undefined for a
        // signed type.
        total = SaturatingAdd(total, amount);
    }
    data.GetInventory().UpdateLimitStatus();
    if (soft > 0) AnnounceScrap(products, ECurrencyType::Soft, soft);
    if (hard > 0) AnnounceScrap(products, ECurrencyType::Hard, hard);
}

// The listener is called last, when the items are gone and the save has been requested. It hears
// true even if fewer items than the configured number, or none, could be scrapped.
void UIActions::ScrapXWorstItems() {
    ScrapWorstItemsFromInventory(CoreValues::Get().InventoryLimits.NumToScrap);
    GameData::GetInstance().RequestSaveGame();
    // A copy, since it may unregister itself.
    if (const ScrapWorstItemsCallback callback = PerRun<ScrapListener>().s_scrapWorstItemsCallback) callback(true);
}

void UIActions::SetScrapWorstItemsCallback(ScrapWorstItemsCallback callback) {
    PerRun<ScrapListener>().s_scrapWorstItemsCallback = std::move(callback);
}

Routine UIActions::RegisterForNotificationsAgain() {
    // The saved game is loaded once all of the scene that holds the first instance is there.
    if (!GameData::IsInitialised()) co_await Wait::Until(GameData::IsInitialised);
    // A player who has never been asked is not asked here either; that waits for
    // AcceptNotifications. The failure handler passed here does nothing, so a failed attempt on
    // loading brings up no dialog.
    if (GameData::GetInstance().GetNotifications().HasAttemptedToRegisterForNotifications())
        ZRNotifications::GetInstance().RegisterForRemoteNotifications(OnRegisterForNotificationsSuccess,
                                                                      OnReRegisterOnLoadForNotificationsFailure, true);
}

void UIActions::AcceptNotifications() {
    ZRNotifications& device = ZRNotifications::GetInstance();
    const bool registered = device.IsRegisteredForRemoteNotifications();
    Log::Info(fmt::format("AcceptNotifications: Already registered? {}", Invariant::FormatBool(registered)));
    if (registered) return;

    // The system asks the player only once; after that it takes a visit to its settings.
    GameData& data = GameData::GetInstance();
    // Read before the flag is set below; the other way round, even the first attempt would end in
    // the dialog.
    if (data.GetNotifications().HasAttemptedToRegisterForNotifications()) return OnRegisterForNotificationsFailure();
    device.RegisterForRemoteNotifications(OnRegisterForNotificationsSuccess, OnRegisterForNotificationsFailure, false);
    // Set whatever the outcome, because it records that the player was asked, not that
    // registration succeeded.
    data.GetNotifications().SetHasAttemptedToRegisterForNotifications(true);
    data.RequestSaveGame();
}

// The server is told only when someone is logged in, while the save is requested in either case.
void UIActions::OnRegisterForNotificationsSuccess() {
    if (BackEnd* backEnd = BackEnd::IfLoggedIn()) backEnd->SendPushRegistrationRequest();
    GameData::GetInstance().RequestSaveGame();
}

void UIActions::OnRegisterForNotificationsFailure() {
    auto* dialog = ZRUIDialogManager::GetListedDialog<UIDialog_SoftNotifications>("UIDialog_SoftNotifications");
    if (!dialog) return;
    // Set before the request, so that the dialog already has its category when it opens.
    dialog->SetCategory(GameDataNotifications::SoftNotificationMessage::None);
    RequestDialog(dialog);
}

void UIActions::JumpToiOSSettings() { OpenAppStoreLinkBindings::OpenNotificationSettings(); }

// Needs an instance, unlike the other actions here, because the routine is started on this
// component. It returns at once, and the request follows after the delay.
void UIActions::RefreshValourChestDataWithDelay(BackEnd::ValourCrateCallback callback, float delay) {
    StartRoutine(RequestValourCratesAfter(delay, std::move(callback)));
}
