#include <fmt/format.h>

#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/player/PlayerShield.h"
#include "game/player/PlayerWeaponControl.h"
#include "game/player/weapons/PlayerCarapaceWeapon.h"

namespace player_session_lines {

const PlayerCooldown* CooldownOf(std::string_view part) {
    const Player* walker = Game::GetWalker();
    if (!walker) return nullptr;
    if (part == "gun") return walker->GetBrennetWeaponCooldown();
    if (part == "cannon") return walker->GetPrimaryWeaponCooldown();
    if (part == "carapace") return walker->GetSpecialWeaponCooldown();
    return part == "shield" && walker->GetShield() ? &walker->GetShield()->GetCooldown() : nullptr;
}

Finding CheckMode(Session&, const SessionArguments& line) {
    const std::string_view mode = EnumName(Player::WeaponController().State());
    return {mode == line.Text(0), fmt::format("the weapons are in {}", mode)};
}

Finding CheckSpent(Session&, const SessionArguments& line) {
    const PlayerCooldown* cooldown = CooldownOf(line.Text(0));
    if (!cooldown) return {false, "the walker has no " + line.Text(0)};
    const int spent = cooldown->GetMaxCharges() - cooldown->GetNumCharges();
    return {spent == line.Int(1), fmt::format("{} of its charges are spent", spent)};
}

Finding CheckOverheated(Session&, const SessionArguments&) {
    const PlayerCooldown* gun = CooldownOf("gun");
    const bool overheated = gun && gun->IsOverheated();
    return {overheated, overheated ? "the gun is overheated" : "no gun is overheated"};
}

Finding CheckLocks(Session&, const SessionArguments& line) {
    const Player* walker = Game::GetWalker();
    const auto locks =
        walker && walker->m_CarapaceWeapon ? std::ssize(walker->m_CarapaceWeapon->GetLockedTargets()) : 0;
    return {locks == line.Int(0), fmt::format("there are {} locks", locks)};
}

}  // namespace player_session_lines

void RegisterPlayerSessionLines() {
    using namespace player_session_lines;
    SessionTable::AddCheck("weapons MODE", CheckMode);
    SessionTable::AddCheck("spent PART #CHARGES", CheckSpent);
    SessionTable::AddCheck("overheated", CheckOverheated);
    SessionTable::AddCheck("locks #COUNT", CheckLocks);
}
