/*
 * Sends currency icons flying from a point to their label on the currency bar. Spew takes each
 * icon from the pool, places it under the template's parent and hands it a Flight through Init.
 * From then on the icon runs itself: Process waits out the delay, calls Appear, moves and fades
 * the icon, and returns it to the pool when its life is over. The other ways to start a spew only
 * work out a world position and pass it on.
 */
#include "game/shell/widgets/UICurrencySpew.h"

#include <fmt/format.h>
#include <algorithm>
#include <cmath>

#include "engine/audio/SoundSource.h"
#include "engine/canvas/Image.h"
#include "engine/core/SharedRandom.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/ZRMath.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/shell/widgets/UICurrencyBar.h"
#include "game/shell/widgets/UIIcons.h"
#include "game/ui/input/ZRMouse.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace currency_spew {

constexpr std::string_view AUDIO_BANK_PREFIX = "UI_";
// Process divides by the life, so it must not be zero.
constexpr float kShortestLife = 0.01f;
constexpr float kWidestBurst = 150;     // canvas units
constexpr float kPullBegins = 0.35f;    // share of the flight
// The pull has 0.65 of the flight left, and 0.65 * 1.55 is just over 1.
constexpr float kPullPace = 1.55f;      // so that it has arrived at the end
constexpr float kFadeShare = 0.1f;      // of the flight, at each end
constexpr float kPitchStep = 1 / 30.f;  // from one icon to the next
constexpr float kShortestGap = 0.045f;  // seconds between two icons
constexpr float kLongestGap = 0.065f;
constexpr Vec3 kWaitingPlace{-100, -100, 0};

Vec3 Flat(Vec3 point) { return {point.x, point.y, 0}; }

}  // namespace currency_spew

void UICurrencySpewInstance::Describe(Fields<UICurrencySpewInstance>& f) {
    f.Base<ZRPoolable>();
    FIELD(m_Image);
}

void UICurrencySpewInstance::Init(const Flight& flight) {
    using namespace currency_spew;
    m_flight = flight;
    const float angle = SharedRandom::Range(0.f, 2 * Math::kPi);
    // The burst ends in a random direction, 37.5 to 150 units from the source.
    m_localMid =
        flight.localSrc + Vec3(std::sin(angle), std::cos(angle), 0) * kWidestBurst * SharedRandom::Range(0.25f, 1.f);
    m_lifeRemaining = m_flight.life = std::max(kShortestLife, flight.life);
    // A life of 1 thus lasts between half a second and a second, which scatters icons that set out
    // together.
    m_rate = SharedRandom::Range(1.f, 2.f);
    if (m_Image) {
        m_Image->SetSprite(UIIcons::GetInstance().GetCurrencyIcon(flight.type));
        m_Image->SetEnabled(false);
    }
    Object().SetLocalPosition(kWaitingPlace);
    Object().SetLocalEuler({0, 0, SharedRandom::Range(0.f, 360.f)});
    Process(0);
}

void UICurrencySpewInstance::OnFrame(float) { Process(Time::UnscaledDelta()); }

void UICurrencySpewInstance::Process(float seconds) {
    using namespace currency_spew;
    // A delay below zero marks an icon in flight. Zero still counts as waiting, so the call from
    // Init leaves such an icon hidden, and the first frame in which time passes shows it. That
    // frame returns before the flight, which starts with the next one.
    if (m_flight.delay >= 0) {
        m_flight.delay -= seconds;
        if (m_flight.delay < 0) Appear();
        return;
    }
    m_lifeRemaining -= m_rate * seconds;
    // Nothing may follow the return to the pool, since the icon can be handed out again.
    if (m_lifeRemaining <= 0) return ZRPoolManager::ReturnToPool(Object());

    const float left = m_lifeRemaining / m_flight.life;
    const float flown = Math::Clamp01(1 - left);
    // The burst reaches its outermost point halfway through the flight. The pull sets in before
    // that, at 0.35, and blends from the moving burst point to the destination, so the path bends
    // without a stop.
    const Vec3 burst = Math::Lerp(m_flight.localSrc, m_localMid, ZRMath::EaseIn(Math::Clamp01(2 * flown)));
    const float pull = Math::SmoothStep(0, 1, Math::Clamp01((flown - kPullBegins) * kPullPace));
    Object().SetLocalPosition(Math::Lerp(burst, m_flight.localDst, pull));
    // At 5% of the flight the alpha is 0.5. It is full from 10% to 90% and falls again towards the
    // end.
    if (m_Image) m_Image->SetAlpha(Math::Clamp01(std::min(flown, left) / kFadeShare));
}

void UICurrencySpewInstance::Appear() {
    using currency_spew::AUDIO_BANK_PREFIX;
    if (m_Image) {
        m_Image->SetAlpha(0);  // or it would flash where it waited
        m_Image->SetEnabled(true);
    }
    switch (m_flight.sound) {
    case SpawnSound::None: break;
    case SpawnSound::Heavy3D: ZRAudio::Play2D(fmt::format("{}Spew_Finish", AUDIO_BANK_PREFIX)); break;
    case SpawnSound::Regular2D:
        const std::string id = fmt::format("{}Spew_{}", AUDIO_BANK_PREFIX, EnumName(m_flight.type));
        if (SoundSource* clink = ZRAudio::Play(id, Object().Position(), 1, false, &Object(), true))
            clink->pitch = m_flight.pitch;
        break;
    }
}

void UICurrencySpew::Describe(Fields<UICurrencySpew>& f) {
    f.Base<Component>();
    FIELD(m_template);
    FIELD(m_root);
}

void UICurrencySpew::OnCreated() {
    if (!s_instance) s_instance = this;
    // The template is only a pattern to copy and must not be seen itself.
    if (m_template) m_template->Object().SetActive(false);
}

void UICurrencySpew::Spew(ECurrencyType type, Vec3 worldFrom, bool instantaneous, int numberToSpew) {
    using namespace currency_spew;
    using enum UICurrencySpewInstance::SpawnSound;
    const UICurrencyBar* bar = UICurrencyBar::GetInstance();
    if (!bar || !m_template) return;
    const SceneObject& source = m_template->Object();
    // The template must have a parent, whose space both ends of the flight are given in.
    SceneObject& parent = *source.Parent();

    UICurrencySpewInstance::Flight flight{.localSrc = Flat(parent.PointToLocal(worldFrom)),
                                          .localDst = Flat(parent.PointToLocal(bar->GetCurrencySpewDestination(type))),
                                          .type = type};
    // The flight is reused, so the random gaps add up from icon to icon. They lengthen the life if
    // all start at once, and the delay otherwise: the last of 12 then waits for 11 gaps, about 0.5
    // to 0.7 seconds. A count of zero or less sends nothing.
    for (int i = 0; i < numberToSpew; ++i) {
        // The last icon carries the closing sound in both modes, so a spew of one has no clink.
        flight.sound = i == numberToSpew - 1 ? Heavy3D : instantaneous ? None : Regular2D;
        // The fourth icon sounds at 1 + 3/30 = 1.1.
        flight.pitch = instantaneous ? 1 : 1 + static_cast<float>(i) * kPitchStep;
        ZRPoolManager::AllocFromPool(source, &parent, {}, {}).Get<UICurrencySpewInstance>()->Init(flight);
        (instantaneous ? flight.life : flight.delay) += SharedRandom::Range(kShortestGap, kLongestGap);
    }
}

void UICurrencySpew::Spew(ECurrencyType type, const SceneObject& srcPos, Vec3 localOffset, bool instantaneous,
                          int numberToSpew) {
    Spew(type, srcPos.PointToWorld(localOffset), instantaneous, numberToSpew);
}

void UICurrencySpew::SpewAtMousePos(ECurrencyType type, bool instantaneous, int numberToSpew) {
    if (const Camera* camera = ZRUIScreenManager::GetMainCamera())
        Spew(type, camera->ScreenToWorld(currency_spew::Flat(ZRMouse::Position())), instantaneous, numberToSpew);
}

void UICurrencySpew::Reset() {
    if (!m_root) return;
    // The template may be among the children and is spared, as later spews still copy it.
    for (SceneObject* child : m_root->Children())
        if (!m_template || child != &m_template->Object()) child->Destroy();
}
