#include "game/services/simulated/SimulatedOfferwall.h"

#include <fmt/format.h>

#include "engine/platform/Preferences.h"
#include "game/foundation/data/DateTime.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameDataEnums.h"
#include "game/services/simulated/SimulatedPage.h"

namespace offerwall {

constexpr std::string_view kDayKey = "Offers.Day", kDoneKey = "Offers.Done", kOwedKey = "Offers.Owed",
                           kTotalKey = "Offers.Total";
constexpr int kQuestions = 6;  // three for one day, three for the next

int Today() { return static_cast<int>(DateTime::UtcNow().Ticks() / TimeSpan::FromDays(1).Ticks()); }

int Done() { return Preferences::GetInt(kDayKey) == Today() ? Preferences::GetInt(kDoneKey) : 0; }  // a bit for each

void Pay(int task) {
    Preferences::SetInt(kDoneKey, Done() | 1 << task);
    Preferences::SetInt(kDayKey, Today());
    Preferences::SetInt(kOwedKey, Preferences::GetInt(kOwedKey) + SimulatedOfferwall::kPay);
    Preferences::SetInt(kTotalKey, Preferences::GetInt(kTotalKey) + SimulatedOfferwall::kPay);
    Preferences::Save();
}

std::string TextOf(int question, std::string_view part) {
    return GameText::Get(fmt::format("STR_OFFER_{}_{}", question, part));
}

}  // namespace offerwall

void SimulatedOfferwall::Open(std::function<void()> onClosed) {
    using namespace offerwall;
    SimulatedPage& page = SimulatedPage::Open({.title = GameText::Get("STR_OFFERS"),
                                               .message = GameText::Get("STR_OFFERS_INTRO"),
                                               .back = {GameText::Get("STR_CLOSE"), std::move(onClosed)}});
    const int first = Today() % (kQuestions / kTasksADay) * kTasksADay;
    for (int task = 0; task < kTasksADay; ++task)
        page.AddRow({.title = TextOf(first + task, "NAME"),
                     .detail = TextOf(first + task, "WHO"),
                     .sprite = "ui/Emblems#Quill",
                     .action = GameText::GetPlusCurrencyString(ECurrencyType::Hard, kPay),
                     .onAction = [question = first + task](SimulatedPageRow& row) { Ask(question, row); },
                     .isDone = (Done() >> task & 1) != 0});
}

// Either answer is as good as the other.
void SimulatedOfferwall::Ask(int question, SimulatedPageRow& row) {
    using namespace offerwall;
    const auto answered = [question, row = Ref(&row)] {
        Pay(question % kTasksADay);
        if (row) row->SetDone();
    };
    SimulatedPage::Open({.title = TextOf(question, "NAME"),
                         .message = TextOf(question, "ASK"),
                         .main = {TextOf(question, "A"), answered},
                         .other = {TextOf(question, "B"), answered},
                         .back = {GameText::Get("STR_CANCEL")}});
}

SimulatedOfferwall::Credits SimulatedOfferwall::TakeCredits() {
    const int owed = Preferences::GetInt(offerwall::kOwedKey);
    if (owed > 0) {
        Preferences::SetInt(offerwall::kOwedKey, 0);
        Preferences::Save();
    }
    return {.credits = owed, .total = Preferences::GetInt(offerwall::kTotalKey)};
}
