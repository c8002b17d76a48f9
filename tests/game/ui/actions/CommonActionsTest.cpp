/*
 * Calls the shared UI actions as the buttons would and checks their effects outside the UI: links
 * and mails handed to the opener, settings, scrapped items, notification requests and calls to the
 * server. The link tests catch each request before anything opens. The others run on the front end
 * of ActionWorld, with fakes for the phone and the server. Where a save request is checked, the
 * game is saved first, so that an earlier request can't pass for a new one.
 */
#include <fmt/format.h>

#include "engine/platform/Device.h"
#include "engine/platform/Opener.h"
#include "game/foundation/data/ZRSettings.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/records/GameDataNotifications.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/mission/host/GameFeatures.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRMusic.h"
#include "game/services/platform/AchievementManager.h"
#include "tests/game/ui/actions/ActionWorld.h"
#include "tests/support/FakeBackEnd.h"
#include "tests/support/FakeNotifications.h"

namespace common_actions_test {

struct Links : TestGame {
    Links() {
        // Replaces the real opener: requests are kept in order, and no browser or mail program
        // starts.
        Opener::HandleWith([this](const Opener::Request& request) { opened.push_back(request); });
    }
    std::vector<Opener::Request> opened;
};

TEST_F(Links, OnlyTheStoreAndSecurePagesAreOpened) {
    // Both ways of opening refuse these: plain http, other schemes, words without a scheme, and
    // addresses with a leading space or a line break.
    for (const char* address : {"", "http://a.example", "file:///etc/passwd", "mailto:a@b.example", "marketing.sh",
                                "--help", " https://a.example", "https://a.example/\nb"}) {
        UIActions::OpenStoreURL(address);
        UIActions::LinkOutToWebpage(address, true);
        EXPECT_TRUE(opened.empty()) << address;
    }
    using enum Opener::Target;
    // The scheme counts whatever its case, and the address is passed on unchanged. Store links go
    // to the system, https pages to the web view.
    for (const auto& [address, target] : {std::pair<std::string_view, Opener::Target>{"MARKET://details?id=a", System},
                                          {"https://a.example/$(x)", WebView},
                                          {UIActions::SoundtrackURL, WebView}}) {
        UIActions::OpenStoreURL(address);
        ASSERT_FALSE(opened.empty());
        EXPECT_EQ(opened.back().address, address);
        EXPECT_EQ(opened.back().target, target);
    }
}

TEST_F(Links, ValuesJoinTheQueryThatIsThere) {
    // The value is joined with "?" when there is no query yet and with "&" when there is one. It
    // goes in front of a fragment, and a "?" inside the fragment does not count as a query.
    for (const auto& [address, expected] : {std::pair{"https://a.example", "https://a.example?lang=en_GB"},
                                            {"https://a.example?p=1", "https://a.example?p=1&lang=en_GB"},
                                            {"https://a.example#why?", "https://a.example?lang=en_GB#why?"}}) {
        UIActions::LinkOutToLocalisedWebpage(address);
        EXPECT_EQ(opened.back().address, expected);
    }
    UIActions::LinkOutToWebpage("https://a.example", true);
    // Holds only while the clock gives the same ticks here as it gave during the call.
    EXPECT_EQ(opened.back().address, fmt::format("https://a.example?r={}", DateTime::UtcNow().Ticks()));
}

TEST_F(Links, TheSupportEmailCarriesEscapedFactsAndReadableData) {
    // The recipient must be one plain address: a word without "@", an added query and a second
    // address are each refused.
    for (const char* address : {"help", "a@b.example?bcc=c", "a@b.example,c@d.example"})
        UIActions::ContactCorvanite(address);
    EXPECT_TRUE(opened.empty());

    // A model name that looks like markup shows whether facts are told apart from the mail's own
    // tags.
    Device::Facts().model = "<br>R&D";
    UIActions::ContactCorvanite("help@a.example");
    const Opener::Request& mail = opened.at(0);
    EXPECT_NE(mail.body.find("PlayerID: Player Not Logged In<br><br>VersID: "), std::string::npos);
    EXPECT_NE(mail.body.find("DeviceID: &lt;br&gt;R&amp;D<br><br>"), std::string::npos);
    const std::string mailto = Opener::AddressOf(mail);
    EXPECT_TRUE(mailto.starts_with("mailto:help@a.example?subject=Tell%20us%20what%20you%20think&body=I%20love"))
        << mailto;
    // In the mailto form the mail's own breaks become %0D%0A, while the "<br>" from the model name
    // comes back as the text it was.
    EXPECT_NE(mailto.find("DeviceID%3A%20%3Cbr%3ER%26D%0D%0A"), std::string::npos);

    const std::string& key = ZRSettings::GetInstance().SupportScrambleKey;
    std::string data;
    // Undoes the scrambling: two hex digits make a byte, which is combined by XOR with the key
    // byte at its place. The key repeats after 19 bytes, so the 21st byte, with 20 already read,
    // uses key byte 20 % 19 = 1, at digits 2 and 3. The "<" of the next break ends the data.
    for (size_t at = mail.body.find("Data: ") + 6; mail.body.at(at) != '<'; at += 2)
        data += char(std::stoi(mail.body.substr(at, 2), nullptr, 16) ^
                     std::stoi(key.substr(data.size() % 19 * 2, 2), nullptr, 16));
    EXPECT_TRUE(
        data.starts_with("backEndData: NManager.ActivationStatus: Unset<br><br>BackEnd.IsNakamaLoggedIn: False"))
        << data;
    EXPECT_TRUE(
        data.ends_with("LatestClient: 0.0.0.0<br><br>ServerSettings: Cached: -1.-1.-1.-1, Server: -1.-1.-1.-1, "
                       "(Not initialised)<br><br>"))
        << data;
}

TEST(SupportScramble, TakesTheLowByteOfEachUnitAndRepeatsTheKey) {
    // "AAA" with the key 01F0 is 41^01 = 40, 41^F0 = B1 and 41^01 = 40 again, as the key starts
    // over. The odd last digit of 01F is ignored. The third text is made of the UTF-16 units 042F,
    // D83D and DE00, whose low bytes are 2F, 3D and 00.
    const std::array<std::string_view, 3> cases[] = {
        {"", "FF", ""}, {"AAA", "01F0", "40B140"}, {"AA", "01F", "4040"}, {"Я😀", "00", "2F3D00"}, {"A", "", "41"}};
    for (const auto& [source, key, scrambled] : cases) EXPECT_EQ(UIActions::Obfuscate(source, key), scrambled);
}

using CommonActions = ActionWorld;

TEST_F(CommonActions, TogglesTakeEffectAtOnce) {
    Hub().SaveGameNow();
    // The first round switches music and effects off, the second on again. Voices and damage
    // numbers start switched off, so they run the other way round.
    for (const bool on : {false, true}) {
        UIActions::ToggleMusic();
        UIActions::ToggleSFX();
        UIActions::ToggleVO();
        UIActions::ToggleCombatDamageText();
        EXPECT_EQ(ZRMusic::GetMasterVolume(), on ? 0.4f : 0);
        EXPECT_EQ(ZRAudio::IsMuted(), !on);
        EXPECT_EQ(Hub().GetSettings().VOVolume, on ? 0 : 1);
        EXPECT_EQ(GameFeatures::GetInstance().IsDamageTextEnabled(), !on);
    }
    EXPECT_TRUE(Hub().IsSaveRequested());

    const std::string english = GameText::Get("STR_SCREEN_SHOP");
    // Goes on until the word really differs, since languages may share it. The limit of 20 keeps
    // the loop from running forever.
    for (int i = 0; i < 20 && GameText::Get("STR_SCREEN_SHOP") == english; ++i) UIActions::CycleLanguage();
    PlayLines(
        fmt::format("step 1 \n expect no text {} \n expect text \"{}\"", english, GameText::Get("STR_SCREEN_SHOP")));
}

TEST_F(CommonActions, AWornItemIsScrappedOnlyForAReplacementAndPaysOnce) {
    Inventory& inventory = Hub().GetInventory();
    // Runs over a copy, because RemoveItem changes the list that is being walked.
    for (const ItemPtr& item : ItemList(inventory.GetAllItems())) inventory.RemoveItem(item);
    const ItemPtr worn = MakeItem(ItemSubType::Brennet, 20), spare = MakeItem(ItemSubType::Brennet, 2);
    inventory.AddItem(worn);
    // Nothing could take its place, so the item stays.
    UIActions::ScrapItem(worn);
    EXPECT_EQ(inventory.GetAllItems(), ItemList{worn});

    inventory.AddItem(spare);
    // Now the spare can be put on, though it is far weaker, and the worn item goes. The second
    // call on the same item must not pay again.
    UIActions::ScrapItem(worn);
    const int paid = Profile().GetCurrency(ECurrencyType::Soft);
    UIActions::ScrapItem(worn);
    EXPECT_EQ(inventory.GetEquippedItems(), ItemList{spare});
    EXPECT_EQ(Profile().GetCurrency(ECurrencyType::Soft), paid);
    EXPECT_TRUE(AchievementManager::GetInstance().GetAchievement("Achievement_EquipWargear")->IsUnlocked());
    // paid is the whole balance, so the toast can show the same figure only because the player had
    // nothing before.
    PlayLines(fmt::format("wait toast UIScrapCompleteNotification \n wait text \"{}\"", paid));
}

TEST_F(CommonActions, ScrappingTheWorstRaisesOneToastForTheirSum) {
    const int low = Tuning().InventoryLimits.Low;
    // Starts exactly at the low limit, so that scrapping has to bring the status back to Below.
    OwnItems(low);
    Hub().SaveGameNow();
    int heard = 0;
    UIActions::SetScrapWorstItemsCallback([&](bool success) { heard += success; });
    UIActions::ThrowInventoryCapDialog(Inventory::LimitStatus::Soft);
    PlayLines("wait dialog DialogDef_InventoryLimits \n wait 1 \n tap ButtonC \n wait no dialog");
    EXPECT_EQ(Hub().GetInventory().GetNumNonCrates(), low - Tuning().InventoryLimits.NumToScrap);
    EXPECT_EQ(Hub().GetInventory().GetLimitStatus(), Inventory::LimitStatus::Below);
    EXPECT_TRUE(Hub().IsSaveRequested());
    // One toast carries the sum for the whole batch, and none follows it in the next three
    // seconds.
    PlayLines(fmt::format("wait toast \n wait text \"{}\" \n wait 3 \n expect no toast",
                          Profile().GetCurrency(ECurrencyType::Soft)));
    UIActions::ScrapXWorstItems();
    // The callback stays set after its first use: one success came from the dialog's button and
    // one from the direct call.
    EXPECT_EQ(heard, 2);
}

TEST_F(CommonActions, ScrappingTheWorstKeepsTheLastOfEachKindAndTakesTheNextInstead) {
    OwnItems(Tuning().InventoryLimits.Low);
    Inventory& inventory = Hub().GetInventory();
    const ItemPtr fists[] = {MakeItem(ItemSubType::PowerFist, 1, ItemQuality::Common),
                             MakeItem(ItemSubType::PowerFist, 1, ItemQuality::Reinforced)};
    for (const ItemPtr& fist : fists) inventory.AddItem(fist);
    const ItemPtr melting = MakeItem(ItemSubType::PowerFist, 1, ItemQuality::Common);
    inventory.AddItem(melting);
    // Puts the third fist into a crafting slot, which must keep it from being scrapped.
    Hub().GetCraftingData().SetSlotItem(0, 0, melting);
    const int owned = inventory.GetNumNonCrates();
    UIActions::ScrapWorstItemsFromInventory(5);
    // The common fist is gone, and the reinforced one stays as the last that is free. Four other
    // items make up the five: an item that is passed over is replaced by the next worst.
    EXPECT_EQ(inventory.GetNumNonCrates(), owned - 5);
    EXPECT_EQ(inventory.GetItemListBySubType(ItemSubType::PowerFist, true, true), (ItemList{fists[1], melting}));
}

TEST_F(CommonActions, ThePlayerIsAskedForNotificationsOnceAndRegisteredAgainAtEachStart) {
    struct Phone : FakeNotifications {
        // Never counts as registered, so the game has reason to register again at the next start.
        bool IsRegisteredForRemoteNotifications() const override { return false; }
        void RegisterForRemoteNotifications(std::function<void()> onSuccess, std::function<void()>,
                                            bool force) override {
            forced.push_back(force);
            // Keeps the callback instead of calling it, so the test decides when the phone
            // answers.
            succeed = onSuccess;
        }
        std::vector<bool> forced;
        std::function<void()> succeed;
    } phone;
    UIActions::AcceptNotifications();
    ExpectNoDialog();
    UIActions::AcceptNotifications();
    ExpectAndClose("UIDialog_SoftNotifications");

    Hub().SaveGameIfRequired();
    // Plays a second launch with the same phone object, so forced lists the registrations of both
    // runs. There are two in all, and only the second is forced.
    world.Restart();
    OpenFrontEnd();
    EXPECT_EQ(phone.forced, (std::vector{false, true}));

    struct Server : FakeBackEnd {
        void SendPushRegistrationRequest() override { ++told; }
        int told = 0;
    } server;
    // The server is told only once the phone reports success.
    phone.succeed();
    EXPECT_EQ(server.told, 1);
}

TEST_F(CommonActions, TheValourCratesAreAskedForAfterTheDelay) {
    FakeBackEnd server;
    bool answered = false;
    UIActions::GetInstance()->RefreshValourChestDataWithDelay([&](auto) { answered = true; }, 2);
    // The wait goes on while the player changes screens, and nothing is asked of the server before
    // it is over.
    Visit({"Settings"});
    EXPECT_FALSE(server.valourReply);
    PlayLines("wait 2");
    ASSERT_TRUE(server.valourReply);
    // An empty reply still reaches the caller, so whoever waits for the answer is not left
    // hanging.
    server.valourReply(std::nullopt);
    EXPECT_TRUE(answered);
}

}  // namespace common_actions_test
