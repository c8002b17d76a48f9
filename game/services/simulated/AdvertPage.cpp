/*
 * Plays one advert for kDuration seconds with a ring and a countdown. Open copies the page and
 * puts the spot on its stage, OnFrame adds up the time, and Close destroys the page. onEnded comes
 * once, when the time runs out; onClosed comes with Close, whether the advert was over or not.
 */
#include "game/services/simulated/AdvertPage.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/Image.h"
#include "engine/core/PerRun.h"
#include "engine/core/SharedRandom.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/shell/Global.h"
#include "game/ui/screens/UINavButton.h"

namespace advert_page {

constexpr std::string_view kSpots[] = {"adverts/WalkerOil",    "adverts/Recruiting",  "adverts/ScrapYard",
                                       "adverts/EveningChoir", "adverts/BellRingers", "adverts/CannonBread"};

struct Reel {
    std::vector<std::string_view> left;
};

}  // namespace advert_page

void AdvertPage::Describe(Fields<AdvertPage>& f) {
    f.Base<Component>();
    FIELD(m_stage).Required();
    FIELD(m_status).Required();
    FIELD(m_ring).Required();
    FIELD(m_closeButton).Required();
    OPERATION(Close);
}

std::string_view AdvertPage::NextSpot() {
    auto& left = PerRun<advert_page::Reel>().left;
    // A new round starts only when the last is used up, so the last spot of one round can also be
    // the first of the next.
    if (left.empty()) left.assign(std::begin(advert_page::kSpots), std::end(advert_page::kSpots));
    const auto drawn = left.begin() + SharedRandom::Range(0, static_cast<int>(left.size()));
    // The view points at a literal in kSpots, so it stays valid after the erase.
    const std::string_view spot = *drawn;
    left.erase(drawn);
    return spot;
}

AdvertPage& AdvertPage::Open(Showing showing) {
    SceneObject& object = Template::Find("services/AdvertPage")->Copy();
    object.KeepAcrossScenes();
    auto& page = *object.Get<AdvertPage>();
    // The spot has to be read before showing is moved from on the next line.
    Template::Find(showing.spot)->Copy({.parent = page.m_stage});
    page.m_showing = std::move(showing);
    page.ShowTime();
    return page;
}

void AdvertPage::OnFrame(float) {
    // Lets onEnded fire only in the frame that crosses the limit, say from 7.99 to 8.01.
    const bool wasOver = m_time >= kDuration;
    m_time += Time::UnscaledDelta();
    ShowTime();
    if (!wasOver && m_time >= kDuration && m_showing.onEnded) m_showing.onEnded();
    if (!Global::BackButtonPressed()) return;
    Global::UseUpBackButton();
    Close();
}

void AdvertPage::ShowTime() {
    // Rounding up shows 8 at the start and 1 at 7.2 seconds, and reaches 0 only when the full time
    // has passed.
    const int seconds = std::max(0, static_cast<int>(std::ceil(kDuration - m_time)));
    m_ring->SetFillAmount(std::min(1.f, m_time / kDuration));
    if (std::exchange(m_secondsShown, seconds) == seconds) return;
    const bool over = seconds == 0;
    if (m_showing.pays)
        m_status->SetText(over ? GameText::Get("STR_ADVERT_EARNED")
                               : GameText::Format("STR_ADVERT_EARNED_IN", seconds));
    else
        m_status->SetText(over ? "" : GameText::GetSeconds(seconds));
    m_closeButton->SetHighlighted(over);
    if (over) m_closeButton->SetStartPriority(1);  // now keys and pads find it by themselves
}

void AdvertPage::Close() {
    // Copied first, because destroying the object takes m_showing with it.
    const std::function<void()> onClosed = m_showing.onClosed;
    Object().DestroyNow();
    if (onClosed) onClosed();
}
