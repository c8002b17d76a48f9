/*
 * Shows one challenge as a button with its medals, and draws the line from that button to the
 * mission's model. The holder passes on Init when the briefing is entered, then SetUp, which reads
 * the challenge and keeps its stars, then Refresh, which tells whether the button is picked. The
 * kept stars reach the medals in OnEnabled. A press goes up to the parent panel, which answers
 * through the holder, and OnLateFrame grows or shrinks the line from the state that Refresh left.
 */
#include "game/screens/mission/UIMissionChallenge.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/SoundSource.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/screens/mission/UIMissionDetails.h"
#include "game/screens/mission/map/MapElements.h"
#include "game/screens/mission/map/MissionIcons.h"
#include "game/screens/mission/map/MissionModel.h"
#include "game/screens/mission/map/UIMapLineRenderer.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/screens/UINavButton.h"
#include "game/ui/screens/ZRUITweeners.h"

namespace mission_challenge {

constexpr float kLineGrowth = 2;  // of its visibility, per second
constexpr float kLineDecay = 4;
constexpr float kLineCorner = 64;  // canvas units
constexpr float kSecondsBetweenMedals = 0.7f;

}  // namespace mission_challenge

void UIMissionChallenge::Describe(Fields<UIMissionChallenge>& f) {
    f.Base<Component>();
    FIELD(m_challengeName).Required();
    FIELD(m_challengeIcon).Required();
    FIELD(m_medalIcons).Required();
    FIELD(m_patrolIcon).Required();
    // This reference and the next may be empty, and are tested before use: without the panel a
    // press does nothing, without the icons the medals keep the sprites they have.
    FIELD(m_parentMissionDetails);
    FIELD(m_missionIcons);
    FIELD(m_button).Required();
    FIELD(m_newIndicator).Required();
    FIELD(m_selectedTweener).Required();
    FIELD(m_mapLineRenderer).Required();
    FIELD(m_mapLineEnd).Required();
    FIELD(m_dotSpinSpeed);
    OPERATION(Select);
}

void UIMissionChallenge::Init() {
    m_selectedTweener->Reset();
    m_fLineVisibility = 0;
    m_isSelected = false;
}

void UIMissionChallenge::SetUp(GameDataLevel& level, int challengeIndex) {
    // The index must belong to an existing challenge, as the pointer is not tested here.
    GameDataChallenge& challenge = *level.GetChallenge(challengeIndex);
    const bool isPatrol = challenge.IsPatrol();
    m_challengeIndex = challengeIndex;
    m_mapLineRenderer->Object().SetActive(false);
    m_challengeIcon->Object().SetActive(!isPatrol);
    m_patrolIcon->SetActive(isPatrol);
    for (Image* medal : m_medalIcons) medal->Object().SetActive(!isPatrol);
    m_newIndicator->SetActive(challenge.GetNewlyUnlocked());
    m_challengeName->SetAlign(isPatrol ? TextAlign::Left : TextAlign::TopLeft);  // above the medals, if there are any
    if (isPatrol) return m_challengeName->SetText(GameText::Get("STR_PATROL_MISSION_LOWER"));

    m_challengeName->SetText(GameText::Get(challenge.GetChallengeIdStringLocalisationId()));
    if (m_missionIcons) m_challengeIcon->SetSprite(m_missionIcons->GetSprite(challenge.GetID()));
    m_bestStars = challenge.GetBestStars();
    m_amountOfNewStars = challenge.GetNewlyUnlockedStarCount();
    if (m_amountOfNewStars == 0) return;
    // The new stars are now held by this button alone. Clearing and saving the count keeps them
    // from being counted as new again at a later visit.
    challenge.ClearNewlyUnlockedStarCount();
    GameData::GetInstance().RequestSaveGame();
}

void UIMissionChallenge::OnEnabled() { SetupStars(m_bestStars, m_amountOfNewStars); }
// Once the button has been hidden, the same stars are no longer new, so the next OnEnabled fills
// their medals at once and does not strike them again.
void UIMissionChallenge::OnDisabled() { m_amountOfNewStars = 0; }

void UIMissionChallenge::SetupStars(int bestStars, int newlyUnlockedStars) {
    using enum MissionIcons::SpriteID;
    if (!m_missionIcons) return;
    const auto won = m_missionIcons->GetSprite(bestStars == GameDataChallenge::kMaxStars ? FilledStar_All : FilledStar);
    int revealed = 0;
    for (int i = 0; i < std::ssize(m_medalIcons); ++i) {
        Image& medal = *m_medalIcons[i];
        SceneObject& glow = medal.Object().Child(0);
        // New stars are the last of those won. With 2 stars, 1 of them new, medal 0 is filled at
        // once, medal 1 starts unfilled and gets its glow later, and medal 2 stays unfilled.
        const bool isWon = i < bestStars, isNew = isWon && i >= bestStars - newlyUnlockedStars;
        medal.SetSprite(isWon && !isNew ? won : m_missionIcons->GetSprite(UnfilledStar));
        glow.SetActive(false);
        if (!isNew) continue;
        if (Image* picture = glow.Child(0).Get<Image>()) picture->SetSprite(won);
        // The delay counts only new medals, while the pitch goes by the medal's place. If medals 1
        // and 2 are new, they strike after 0.7 and 1.4 seconds, at pitches 0.95 and 1.0.
        StartRoutine(
            DelayedMedalSetActive(&glow, static_cast<float>(++revealed) * mission_challenge::kSecondsBetweenMedals, i));
    }
}

Routine UIMissionChallenge::DelayedMedalSetActive(SceneObject* glow, float delay, int medal) {
    // Held as a Ref across the wait and tested after it, since the glow may be gone by then.
    const Ref<SceneObject> shown = glow;
    co_await Wait::Seconds(delay);
    if (!shown) co_return;
    if (SoundSource* source = ZRAudio::Play(kMedalGlowAudioID, Object().Position(), 1, false))
        source->pitch = kStartPitch + static_cast<float>(medal) * kPitchStep;
    shown->SetActive(true);
}

void UIMissionChallenge::Refresh(bool selected) {
    m_isSelected = selected;
    m_selectedTweener->Play(selected);
    m_button->SetSelected(selected);
    // A step of no time: it neither grows the line nor turns the dot, but puts a line that is
    // still visible in its new place without waiting for the next frame.
    if (selected) UpdateLine(0);
}

void UIMissionChallenge::Select() {
    if (m_parentMissionDetails) m_parentMissionDetails->SelectChallenge(m_challengeIndex);
}

void UIMissionChallenge::OnLateFrame(float dt) { UpdateLine(dt); }

void UIMissionChallenge::UpdateLine(float dt) {
    // Fading takes a quarter of a second from full, growing half a second. Growth waits for the
    // button's own tween to end, and until then the visibility stays as it is.
    if (!m_isSelected)
        m_fLineVisibility = std::max(0.f, m_fLineVisibility - mission_challenge::kLineDecay * dt);
    else if (!m_selectedTweener->IsTweening())
        m_fLineVisibility = std::min(1.f, m_fLineVisibility + mission_challenge::kLineGrowth * dt);
    m_mapLineRenderer->Object().SetActive(m_fLineVisibility > 0);
    if (m_fLineVisibility <= 0) return;

    std::vector<Vec2> points = PointsToModel();
    if (points.empty()) return;
    const float revealed = Math::SmoothStep(0, 1, m_fLineVisibility);
    // The points go in first, because the position of the dot is then read from this same line.
    m_mapLineRenderer->SetPoints(std::move(points));
    m_mapLineRenderer->SetRevealPercentage(revealed);
    m_mapLineEnd->SetLocalPosition(Vec3(m_mapLineRenderer->GetPositionOnLine(revealed), 0));
    m_mapLineEnd->SetLocalEuler({0, 0, m_mapLineEnd->LocalEuler().z + m_dotSpinSpeed * dt});
}

std::vector<Vec2> UIMissionChallenge::PointsToModel() const {
    const FrontEnd* host = FrontEnd::GetInstance();
    const Camera* camera = host ? host->Get3DCamera() : nullptr;
    const MissionModel* model = camera && host->GetMapElements() ? host->GetMapElements()->GetFocusMission() : nullptr;
    if (!model) return {};
    // The model stands in the 3D world and the line on the canvas, so its connector goes through
    // screen coordinates into the line's own rectangle, where the button's end is 0, 0.
    const Vec3 onScreen = camera->WorldToScreen(model->GetMissionDetailsUIConnector().Position());
    const std::optional<Vec2> end = m_mapLineRenderer->GetRect().ScreenToLocal(Vec2(onScreen));
    if (!end) return {};

    // The line runs sideways, cuts the corner and then runs up or down. An end at 300, -200 gives
    // 0, 0, then 236, 0, then 300, -64, then the end. The cut is never longer than either leg, and
    // is 0 for an end straight beside, above or below, which leaves a straight line.
    const float corner = std::min({std::abs(end->x), std::abs(end->y), mission_challenge::kLineCorner});
    std::vector<Vec2> points = {{0, 0}};
    if (corner > 0) points.push_back({end->x - std::copysign(corner, end->x), 0});
    points.push_back({end->x, std::copysign(corner, end->y)});
    points.push_back(*end);
    return points;
}

void UIMissionChallengeHolder::Describe(Fields<UIMissionChallengeHolder>& f) {
    f.Base<Component>();
    FIELD(m_challenge).Required();
}

void UIMissionChallengeHolder::Init() { m_challenge->Init(); }

void UIMissionChallengeHolder::SetUp(bool visible, int challengeIndex, GameDataLevel& level, bool selected) {
    Object().SetActive(visible);
    // A hidden holder leaves its challenge as it was and reads none of the other arguments.
    if (!visible) return;
    m_challenge->SetUp(level, challengeIndex);
    Refresh(selected);
}

void UIMissionChallengeHolder::Refresh(bool selected) { m_challenge->Refresh(selected); }
