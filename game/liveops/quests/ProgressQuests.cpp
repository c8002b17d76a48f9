/*
 * Works out the goals, progress and texts of quests about missions, the player's level,
 * experience, stars and gear score, acts done once, and social logins. RollTarget settles what a
 * quest asks for. After that, missions and single acts are completed by HandleQuestEvent, while
 * counters and logins look at the player's present state whenever IsCompleted is called; both ways
 * end in the base's m_isCompleted. The rolled values are saved, since rolling again after a
 * restart would change the goal or the starting point.
 */
#include "game/liveops/quests/ProgressQuests.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>

#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "game/foundation/runtime/ZRInternet.h"
#include "game/foundation/save/SavedKeys.h"
#include "game/foundation/text/GameText.h"
#include "game/foundation/text/ZRText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChapter.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/services/platform/ZRFacebook.h"

namespace progress_quests {

// Limits what FindRandomChallenge may pick. A challenge named directly in the quest's data is not
// checked against this list.
constexpr std::array<std::string_view, 5> kAllowedObjectives = {"Kill", "Time", "Escort", "Destroy", "Protect"};

// A level that belongs to unavailable chapters alone gives false, just like an unknown one.
bool IsLevelOfAvailableChapter(const GameData& data, std::string_view levelID) {
    for (int i = 0; i < data.GetNumChapters(); ++i)
        if (data.GetChapter(i).IsAvailable() && data.GetChapter(i).ContainsLevel(levelID)) return true;
    return false;
}

std::string TextOf(const GameDataChallenge& challenge) {
    return GameText::Get(challenge.GetChallengeIdStringLocalisationId());
}

// The cast avoids integer division: 3 of 4 gives 0.75 and not 0. A target of 0 gives 0 instead of
// a division by zero. The result is not capped, so 5 of 4 gives 1.25.
float Share(int count, int target) { return target > 0 ? static_cast<float>(count) / static_cast<float>(target) : 0; }

// RollTarget and UpdateCount must both measure with this same sum, or the gain of a StarsRelative
// quest would be off by the medals.
int StarsAndMedals() { return GameDataUnlocking::GetCurrentTotalStars() + GameDataUnlocking::GetPatrolMedalCount(); }

}  // namespace progress_quests

using progress_quests::Share;

// Missions

void QuestTypeMission::Describe(Fields<QuestTypeMission>& f) {
    // m_countMissions, m_count and m_target have no field here, because RollTarget derives them
    // from the fields below.
    f.Base<QuestTypeBase>();
    f.Field("QuestEvent", &QuestTypeMission::m_evt);
    f.Field("MissionID", &QuestTypeMission::m_missionID);
    f.Field("ChallengeID", &QuestTypeMission::m_challengeID);
    f.Field("Stars", &QuestTypeMission::m_stars);
    f.Field("MinMissions", &QuestTypeMission::m_minMissions);
    f.Field("MaxMissions", &QuestTypeMission::m_maxMissions);
    f.Field("RandomMission", &QuestTypeMission::m_randomMission);
}

// Chooses between three modes: counting missions, a mission drawn for the player, or the mission
// given in the data, which is left as it is.
void QuestTypeMission::RollTarget() {
    m_count = m_target = 0;
    // If either bound is 0, the quest is about a single mission.
    m_countMissions = m_minMissions > 0 && m_maxMissions > 0;
    if (m_countMissions) {
        // The upper bound is not drawn itself: 3 and 6 give a target of 3, 4 or 5.
        m_target = SharedRandom::Range(m_minMissions, m_maxMissions);
        // A counting quest accepts any mission of its kind, so no particular one may stay behind
        // for FindChallenge to look up.
        m_missionID.clear();
        m_challengeID.clear();
        return;
    }
    if (!m_randomMission) return;
    if (m_evt == EQuestEvent::MissionChallenge) {
        // When nothing is found the IDs stay unchanged. IsQuestValid makes the same search
        // beforehand, so that such a quest can be turned down.
        if (const GameDataChallenge* challenge = FindRandomChallenge()) {
            m_missionID = challenge->GetLevel().GetID();
            m_challengeID = challenge->GetID();
        }
    } else if (m_evt == EQuestEvent::Mission) {
        // m_challengeID needs no value here, because FindChallenge takes the level's first
        // challenge for this event.
        if (const GameDataLevel* level = FindRandomMission()) m_missionID = level->GetID();
    }
}

// The one with the fewest stars; the first of the campaign among equals.
const GameDataChallenge* QuestTypeMission::FindRandomChallenge() {
    // Nothing is random in this search: the same stars lead to the same challenge. The pointer
    // stays null when no unlocked level has a fitting challenge.
    const GameDataChallenge* worst = nullptr;
    for (const GameDataLevel* level : GameDataUnlocking::GetUnlockedLevels()) {
        for (const auto& challenge : level->GetChallenges()) {
            if (!challenge->GetUnlocked() ||
                std::ranges::count(progress_quests::kAllowedObjectives, challenge->GetID()) == 0)
                continue;
            // The strict comparison keeps the earlier of two equals: with 2, 1 and 1 stars the
            // second challenge is chosen.
            if (!worst || challenge->GetBestStars() < worst->GetBestStars()) worst = challenge.get();
        }
    }
    return worst;
}

// A mission not yet played goes first; the star goal matters only for the fallback. The result can
// still be null, which IsQuestValid checks for.
const GameDataLevel* QuestTypeMission::FindRandomMission() const {
    const GameData& data = GameData::GetInstance();
    const GameDataLevel* unplayed = data.SuggestUnplayedMission();
    return unplayed ? unplayed : data.SuggestChapterMission(m_stars);
}

// A random quest is valid only if there is something to draw at this moment. For events other than
// the two that draw, m_randomMission has no effect.
bool QuestTypeMission::IsQuestValid() const {
    if (!QuestTypeBase::IsQuestValid()) return false;
    if (!m_randomMission) return true;
    if (m_evt == EQuestEvent::MissionChallenge) return FindRandomChallenge();
    return m_evt != EQuestEvent::Mission || FindRandomMission();
}

// QuestSlot::Load asks this after the quest's own Load, so m_missionID is the saved one. A quest
// whose chapter is no longer available is dropped, while counting quests and those without a
// mission pass.
bool QuestTypeMission::IsQuestValidOnLoad() const {
    if (!QuestTypeBase::IsQuestValidOnLoad()) return false;
    return m_countMissions || m_missionID.empty() ||
           progress_quests::IsLevelOfAvailableChapter(GameData::GetInstance(), m_missionID);
}

// A Mission quest is judged by the challenge at index 0, a MissionChallenge quest by the one with
// the stored ID. Callers must expect null.
const GameDataChallenge* QuestTypeMission::FindChallenge() const {
    const GameDataLevel* level = GameData::GetInstance().GetLevelByID(m_missionID);
    if (!level) return nullptr;
    return m_evt == EQuestEvent::Mission ? level->GetChallenge(0) : level->GetChallenge(m_challengeID);
}

// The event only prompts a check: its parameters are ignored, and a quest for one mission reads
// the best stars on record instead.
void QuestTypeMission::HandleQuestEvent(EQuestEvent evt, const QuestEventParam&, const QuestEventParam&) {
    if (evt != m_evt) return;
    if (m_countMissions) {
        m_isCompleted = ++m_count >= m_target;
    } else if (const GameDataChallenge* challenge = FindChallenge()) {
        // A goal of 0 still takes one star, the same as a goal of 1, because max keeps the limit
        // at 0. A goal of 3 needs more than 2.
        m_isCompleted = challenge->GetBestStars() > std::max(0, m_stars - 1);
    }
}

// The target and the chosen mission stay. Stars come from the player's record, so there is nothing
// to clear for a single mission.
void QuestTypeMission::Reset() {
    QuestTypeBase::Reset();
    m_count = 0;
}

std::string QuestTypeMission::GetCountingDescription() const {
    if (m_evt == EQuestEvent::MissionChallenge) return GameText::Format("STR_QUEST_COUNTER_CHALLENGES_DESC", m_target);
    if (m_evt == EQuestEvent::PatrolMission)
        return GameText::Format("STR_QUEST_COUNTER_PATROL_MISSIONS_DESC", m_target);
    if (m_evt != EQuestEvent::PeriodicChallenge) return {};
    // A single challenge has a text of its own without a number.
    if (m_target < 2) return GameText::Get("STR_QUEST_COMPLETE_DAILY_CHALLENGE");
    return GameText::Format("STR_QUEST_COUNTER_DAILY_CHALLENGES_DESC", m_target);
}

std::string QuestTypeMission::GetFormattedDescription() const {
    if (m_countMissions) return GetCountingDescription();
    const GameDataChallenge* challenge = FindChallenge();
    // The mission may be unknown to the game data, and then the description is empty.
    if (!challenge) return {};
    const std::string title = challenge->GetLevel().GetMissionTitle();
    if (m_evt == EQuestEvent::Mission) {
        if (m_stars <= 0) return GameText::Format("STR_QUEST_MISSION", title);
        return GameText::Format("STR_QUEST_MISSION_STARS", title, m_stars);
    }
    const std::string name = progress_quests::TextOf(*challenge);
    if (m_stars <= 0) return GameText::Format("STR_QUEST_CHALLENGE", title, name);
    return GameText::Format("STR_QUEST_CHALLENGE_STARS", title, name, m_stars);
}

std::string QuestTypeMission::GetFormattedProgress() const {
    // Quests with a plain yes or no get a fixed text: a count of one, or a mission without a star
    // goal. The rest show numbers, such as 2 of 5.
    if (m_countMissions ? m_target < 2 : m_stars <= 0) return GameText::Get("STR_QUEST_NOT_COMPLETED");
    if (m_countMissions) return GameText::Format("STR_QUEST_COUNTER_COMPLETED_PROGRESS", m_count, m_target);
    const GameDataChallenge* challenge = FindChallenge();
    return GameText::Format("STR_QUEST_COMPLETE_STARS_PROGRESS", challenge ? challenge->GetBestStars() : 0, m_stars);
}

// With 2 stars of 3 the bar stands at about 0.67. Without a star goal Share returns 0, so the bar
// stays empty even after a win.
float QuestTypeMission::GetProgressBarValue() const {
    if (m_countMissions) return Share(m_count, m_target);
    const GameDataChallenge* challenge = FindChallenge();
    return challenge ? Share(challenge->GetBestStars(), m_stars) : 0;
}

// m_countMissions decides which keys are read but is not saved itself, so it must be settled
// before this call.
void QuestTypeMission::Load(const ZRKeyValueStore& store, std::string_view prefix) {
    const SavedKeyReader read{store, std::string(prefix), true};
    if (m_countMissions) {
        // Drops the freshly rolled numbers before the saved ones are read.
        m_count = m_target = 0;
        read(".count", m_count);
        read(".target", m_target);
    } else {
        read(".missionID", m_missionID);
        read(".challengeID", m_challengeID);
    }
}

// The branches must match those of Load, or the values would be looked for under the wrong keys.
void QuestTypeMission::Save(ZRKeyValueStore& store, std::string_view prefix) const {
    const SavedKeyWriter write{store, std::string(prefix)};
    if (m_countMissions) {
        write(".count", m_count);
        write(".target", m_target);
        return;
    }
    if (!m_missionID.empty()) write(".missionID", m_missionID);
    if (!m_challengeID.empty()) write(".challengeID", m_challengeID);
}

// Progress

void QuestTypeProgressCounter::Describe(Fields<QuestTypeProgressCounter>& f) {
    f.Base<QuestTypeCounter>();
    f.Field("Counter", &QuestTypeProgressCounter::m_counter);
}

// Level and gear score kinds compare the player's totals with the target. XPRelative,
// XPRelativeWithoutDying and StarsRelative compare the gain since m_initial. UpdateCount has to
// follow the same split.
void QuestTypeProgressCounter::RollTarget() {
    using enum EProgressCounter;
    QuestTypeCounter::RollTarget();
    const GameDataPlayer& player = GameData::GetInstance().GetPlayerData();
    const int rolled = m_target;
    switch (m_counter) {
    case LevelAbsolute:
        m_initial = m_count = player.GetCurrentLevel();
        // The absolute kinds throw the roll away and use the fixed goal from the data.
        m_target = MinCount;
        return;
    case LevelRelative:
        m_initial = m_count = player.GetCurrentLevel();
        // At level 10 a roll of 3 asks for level 13; with a cap of 12 it asks for 12, so the goal
        // stays reachable.
        m_target = std::min(m_initial + rolled, GameDataLevelling::GetPlayerLevelCap());
        return;
    case XPRelativeWithoutDying:
        // This is the one kind here whose progress Reset starts over.
        m_resetOnDeath = true;
        m_initial = player.GetTotalCumulativeXP();
        return;
    case XPRelative: m_initial = player.GetTotalCumulativeXP(); return;
    case StarsAbsolute:
        m_initial = m_count = progress_quests::StarsAndMedals();
        m_target = MinCount;
        return;
    case StarsRelative:
        m_initial = progress_quests::StarsAndMedals();
        m_target = std::min(rolled, GameDataUnlocking::GetMaxPossibleStars());
        return;
    case GearScoreAbsolute:
        m_initial = m_count = player.GetPlayerKnightGearScore();
        m_target = MinCount;
        return;
    case GearScoreRelative:
        m_initial = m_count = player.GetPlayerKnightGearScore();
        // A score of 400 and a roll of 50 give a target of 450, to be compared with the full
        // score.
        m_target = m_initial + rolled;
        return;
    }
}

// Recounts from the player's data instead of adding up events, so calling it repeatedly does no
// harm.
void QuestTypeProgressCounter::UpdateCount() {
    using enum EProgressCounter;
    const GameData& data = GameData::GetInstance();
    switch (m_counter) {
    case LevelAbsolute:
    case LevelRelative: m_count = data.GetPlayerData().GetCurrentLevel(); return;
    case XPRelative:
    // With 12000 points at the start and 12450 now, the count is 450.
    case XPRelativeWithoutDying: m_count = data.GetPlayerData().GetTotalCumulativeXP() - m_initial; return;
    case StarsAbsolute: m_count = progress_quests::StarsAndMedals(); return;
    case StarsRelative: m_count = progress_quests::StarsAndMedals() - m_initial; return;
    case GearScoreAbsolute:
    case GearScoreRelative: m_count = data.GetPlayerData().GetPlayerKnightGearScore(); return;
    }
}

bool QuestTypeProgressCounter::IsCompleted() {
    // Once done, a quest stays done and is not counted again, even if the gear score drops
    // afterwards.
    if (m_isCompleted) return true;
    UpdateCount();
    return m_isCompleted = m_count >= m_target;
}

bool QuestTypeProgressCounter::IsQuestValid() const {
    using enum EProgressCounter;
    // With a level cap of 60, level quests are offered up to level 57, experience quests up to 55
    // and gear score quests up to 59. Star quests need at least 10 stars still to be won.
    constexpr int kLevelsLeft = 3, kLevelsLeftForXP = 5, kStarsLeft = 10;
    if (!QuestTypeBase::IsQuestValid()) return false;
    const int level = GameData::GetInstance().GetPlayerData().GetCurrentLevel();
    const int cap = GameDataLevelling::GetPlayerLevelCap();
    switch (m_counter) {
    case LevelAbsolute:
    case LevelRelative: return level <= cap - kLevelsLeft;
    case XPRelative:
    case XPRelativeWithoutDying: return level <= cap - kLevelsLeftForXP;
    case StarsAbsolute:
    case StarsRelative:
        return GameDataUnlocking::GetCurrentTotalStars() <= GameDataUnlocking::GetMaxPossibleStars() - kStarsLeft;
    case GearScoreAbsolute:
    case GearScoreRelative: return level < cap;
    }
    return true;
}

// At the last level no more experience comes in, and a slot without a timer would hold such a quest for ever.
bool QuestTypeProgressCounter::IsQuestValidOnLoad() const {
    const bool wantsXP =
        m_counter == EProgressCounter::XPRelative || m_counter == EProgressCounter::XPRelativeWithoutDying;
    const int level = GameData::GetInstance().GetPlayerData().GetCurrentLevel();
    // A quest whose count has reached the target is kept, so that its reward can still be
    // collected. The count is the loaded one; no recount happens here.
    const bool isOutOfReach = wantsXP && m_count < m_target && level >= GameDataLevelling::GetPlayerLevelCap();
    return QuestTypeBase::IsQuestValidOnLoad() && !isOutOfReach;
}

void QuestTypeProgressCounter::Reset() {
    // Calls the base directly and passes over QuestTypeCounter::Reset, as the other kinds must
    // keep their count.
    QuestTypeBase::Reset();
    // A goal already reached is not taken away again.
    if (m_counter != EProgressCounter::XPRelativeWithoutDying || m_count >= m_target) return;
    m_count = 0;
    // The starting point must move along with the count, or the next UpdateCount would bring back
    // the experience gained before the reset.
    m_initial = GameData::GetInstance().GetPlayerData().GetTotalCumulativeXP();
}

std::string QuestTypeProgressCounter::GetFormattedDescription() const {
    // Indexed by the value of EProgressCounter, so the order must follow the enum and a new kind
    // needs a row here and in GetProgressStringID.
    static constexpr std::string_view s_descriptions[] = {
        "STR_QUEST_PROGRESSCOUNTER_LEVELABSOLUTE_DESC",     "STR_QUEST_PROGRESSCOUNTER_LEVELRELATIVE_DESC",
        "STR_QUEST_PROGRESSCOUNTER_XPRELATIVE_DESC",        "STR_QUEST_PROGRESSCOUNTER_XPRELATIVE_WITHOUT_DYING_DESC",
        "STR_QUEST_PROGRESSCOUNTER_STARSABSOLUTE_DESC",     "STR_QUEST_PROGRESSCOUNTER_STARSRELATIVE_DESC",
        "STR_QUEST_PROGRESSCOUNTER_GEARSCOREABSOLUTE_DESC", "STR_QUEST_PROGRESSCOUNTER_GEARSCORERELATIVE_DESC"};
    return GameText::Format(s_descriptions[static_cast<int>(m_counter)], m_target);
}

std::string_view QuestTypeProgressCounter::GetProgressStringID() const {
    // Both experience kinds share one progress text, but each needs its row to keep the index
    // right.
    static constexpr std::string_view s_progress[] = {
        "STR_QUEST_PROGRESSCOUNTER_LEVELABSOLUTE_PROGRESS",     "STR_QUEST_PROGRESSCOUNTER_LEVELRELATIVE_PROGRESS",
        "STR_QUEST_PROGRESSCOUNTER_XPRELATIVE_PROGRESS",        "STR_QUEST_PROGRESSCOUNTER_XPRELATIVE_PROGRESS",
        "STR_QUEST_PROGRESSCOUNTER_STARSABSOLUTE_PROGRESS",     "STR_QUEST_PROGRESSCOUNTER_STARSRELATIVE_PROGRESS",
        "STR_QUEST_PROGRESSCOUNTER_GEARSCOREABSOLUTE_PROGRESS", "STR_QUEST_PROGRESSCOUNTER_GEARSCORERELATIVE_PROGRESS"};
    return s_progress[static_cast<int>(m_counter)];
}

float QuestTypeProgressCounter::GetProgressBarValue() const {
    // Totals can pass the target: a gear score of 520 for a goal of 500 would give 1.04, and the
    // bar stops at 1.
    return std::clamp(QuestTypeCounter::GetProgressBarValue(), 0.f, 1.f);
}

void QuestTypeProgressCounter::Load(const ZRKeyValueStore& store, std::string_view prefix) {
    QuestTypeCounter::Load(store, prefix);
    // RollTarget has just set m_initial to the present value. Without the saved one, everything
    // gained before the restart would be lost from the count.
    SavedKeyReader{store, std::string(prefix)}(".initial", m_initial);
}

void QuestTypeProgressCounter::Save(ZRKeyValueStore& store, std::string_view prefix) const {
    QuestTypeCounter::Save(store, prefix);
    SavedKeyWriter{store, std::string(prefix)}(".initial", m_initial);
}

// Things to do once

void QuestTypeComplete::Describe(Fields<QuestTypeComplete>& f) {
    f.Base<QuestTypeBase>();
    f.Field("Complete", &QuestTypeComplete::m_complete);
    f.Field("TargetValue", &QuestTypeComplete::m_targetValue);
    f.Field("TargetID", &QuestTypeComplete::m_targetID);
    f.Field("StringID", &QuestTypeComplete::m_stringID);
}

void QuestTypeComplete::RollTarget() {
    // A screen given beforehand wins over the usual one for the act.
    if (m_screen != EScreen::None) return;
    switch (m_complete) {
    case EComplete::PaintKnight: m_screen = EScreen::Customisation; return;
    case EComplete::TakePicture: m_screen = EScreen::ViewKnight; return;
    case EComplete::LearnCodex: m_screen = EScreen::Codex; return;
    case EComplete::PeriodicChallengeTop: m_screen = EScreen::PeriodicChallenge; return;
    }
}

bool QuestTypeComplete::IsQuestValid() const {
    return QuestTypeBase::IsQuestValid() &&
           (m_complete != EComplete::TakePicture || ServerSettingsInterface::GetBool("Sharing.PhotoSharing", false));
}

void QuestTypeComplete::HandleQuestEvent(EQuestEvent evt, const QuestEventParam& param1,
                                         const QuestEventParam& param2) {
    // Both the type held by the parameter and its value must match, so a parameter of another type
    // is simply not equal.
    if (evt != EQuestEvent::Complete || param1 != QuestEventParam(m_complete)) return;
    switch (m_complete) {
    case EComplete::PaintKnight:
    case EComplete::TakePicture: m_isCompleted = true; return;
    case EComplete::LearnCodex: m_isCompleted = param2 == QuestEventParam(std::string_view(m_targetID)); return;
    case EComplete::PeriodicChallengeTop: {
        // get_if gives null when the parameter holds no int, and the quest then stays open.
        const int* tier = std::get_if<int>(&param2);
        // Higher tiers count too: a target of 3 is met by 3, 4 or 5.
        m_isCompleted = tier && m_targetValue <= static_cast<float>(*tier);
        return;
    }
    }
}

std::string QuestTypeComplete::GetFormattedDescription() const {
    constexpr int kTiers = 5;
    // A text of its own replaces the standard one for any act.
    if (!m_stringID.empty()) return GameText::Get(m_stringID);
    switch (m_complete) {
    case EComplete::PaintKnight: return GameText::Get("STR_QUEST_COMPLETE_PAINT_KNIGHT");
    case EComplete::TakePicture: return GameText::Get("STR_QUEST_COMPLETE_TAKE_PICTURE");
    case EComplete::LearnCodex:
        return GameText::Format("STR_QUEST_COMPLETE_LEARN_CODEX", ZRText::Get("TextBlock_Codex", m_targetID));
    case EComplete::PeriodicChallengeTop: break;
    }
    // Keeps the text ID within STR_RANK_1 to STR_RANK_5: a target of 0 becomes 1, and 7 becomes 5.
    const int tier = std::clamp(static_cast<int>(m_targetValue), 1, kTiers);
    return GameText::Format("STR_QUEST_COMPLETE_EVENT_TOP", GameText::Get(fmt::format("STR_RANK_{}", tier)));
}

std::string QuestTypeComplete::GetFormattedProgress() const { return GameText::Get("STR_QUEST_NOT_COMPLETED"); }

void QuestTypeSocialLogin::Describe(Fields<QuestTypeSocialLogin>& f) {
    f.Base<QuestTypeBase>();
    f.Field("LoginType", &QuestTypeSocialLogin::m_login);
}

void QuestTypeSocialLogin::RollTarget() {
    // The other services have no screen to open.
    if (m_login == ELogin::Facebook) m_screen = EScreen::FacebookConnect;
}

// The other services count as connected, so that nobody is sent to them.
bool QuestTypeSocialLogin::IsConnected() const { return m_login != ELogin::Facebook || ZRFacebook::IsLoggedIn(); }

bool QuestTypeSocialLogin::IsQuestValid() const {
    // Without a connection the player could not log in, and once logged in there is nothing left
    // to do.
    return QuestTypeBase::IsQuestValid() && ZRInternet::IsConnected() && !IsConnected();
}

// No event is needed, as the login is looked up on each call. Logging out later does not undo a
// finished quest.
bool QuestTypeSocialLogin::IsCompleted() { return m_isCompleted = m_isCompleted || IsConnected(); }

std::string QuestTypeSocialLogin::GetFormattedDescription() const {
    switch (m_login) {
    // Leaves the switch for the Facebook text below, which also serves as the fallback.
    case ELogin::Facebook: break;
    case ELogin::GameCenter: return GameText::Get("STR_QUEST_SOCIALLOGIN_GC_DESC");
    case ELogin::Twitter: return GameText::Get("STR_QUEST_SOCIALLOGIN_TW_DESC");
    }
    return GameText::Get("STR_QUEST_SOCIALLOGIN_FB_DESC");
}

std::string QuestTypeSocialLogin::GetFormattedProgress() const {
    return GameText::Get("STR_QUEST_SOCIALLOGIN_NOTCONNECTED");
}
