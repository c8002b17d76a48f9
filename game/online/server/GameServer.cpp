/*
 * Plays the server inside the game: it signs players in, keeps their accounts in one ServerState,
 * and runs the server functions that Rpc finds by name. Requests go through Handle, which does the
 * work at once, bends the outcome if a fault is set for that call, and queues the answer. OnFrame
 * saves what has changed and then delivers the answers that are due, in a later frame than the one
 * they were asked in. The state is loaded in OnCreated and written when its text differs from the
 * last one saved.
 */
#include "game/online/server/GameServer.h"

#include <fmt/format.h>

#include <algorithm>
#include <sstream>

#include "engine/core/Time.h"
#include "engine/data/FieldReader.h"
#include "engine/platform/Device.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/data/Guid.h"
#include "game/foundation/save/ZRFile.h"
#include "game/online/server/ServerCall.h"
#include "game/online/server/ServerRewards.h"
#include "game/online/server/ServerRivals.h"

namespace game_server {

constexpr float kPatience = 30;  // seconds for which a client waits for an answer
constexpr const char* kRootElement = "ServerState";

// The text serves as the file's content and also for comparison with what was saved last, so the
// same state has to give the same text each time.
std::string TextOf(const ServerState& state) {
    pugi::xml_document document;
    WriteFields(document.append_child(kRootElement), &state, ClassOf<ServerState>());
    std::ostringstream text;
    document.save(text, "", pugi::format_raw);
    return text.str();
}

bool Read(std::string_view text, ServerState& state) {
    const std::unique_ptr<XmlFile> file = XmlFile::Parse(GameServer::kFileName, std::string(text));
    // Text that does not parse leaves the state as it was.
    if (!file) return false;
    // The state is reset before the fields are read, so a field missing from the file gets its
    // default and not an earlier value.
    FieldReader(*file).Read(file->Root(), state = {});
    return true;
}

}  // namespace game_server

void GameServer::Describe(Fields<GameServer>& f) { f.Base<Component>(); }

GameServer& GameServer::Create() {
    SceneObject& object = SceneObject::Create("GameServer");
    // The state and the waiting answers live in this object and must survive a change of scene.
    object.KeepAcrossScenes();
    return object.Add<GameServer>();
}

void GameServer::OnCreated() {
    s_instance = this;
    if (auto& reachable = Device::Facts().networkReachable; !reachable) reachable = true;  // it needs no network
    ZRFile::Load(kFileName, [this](std::string_view text) { return game_server::Read(text, m_state); });
    // Taken from the state as loaded, so nothing is written until something differs from it.
    m_saved = game_server::TextOf(m_state);
}

DateTime GameServer::Now() const {
    // The shift is part of the saved state, so a moved clock stays moved in the next run.
    return DateTime::UtcNow() + TimeSpan::FromSeconds(static_cast<double>(m_state.ClockMovedBy));
}

void GameServer::MoveClock(TimeSpan by) {
    // Shifts add up, in whole seconds.
    m_state.ClockMovedBy += by.WholeSeconds();
    SaveChanges();
}

void GameServer::SetWelcomed(bool welcomed) {
    m_state.Device.WasWelcomed = m_state.Player.WasWelcomed = welcomed;
    SaveChanges();
}

void GameServer::OnFrame(float) {
    // The flag is cleared before saving. A handler called further down may ask again and set it
    // anew, and that change is saved in the next frame.
    if (std::exchange(m_mayHaveChanged, false)) SaveChanges();
    // Unscaled time, so answers still arrive while the game's time is slowed or stopped.
    for (Answer& answer : m_answers) answer.secondsLeft -= Time::UnscaledDelta();
    // Waiting answers move to the front and both groups keep their order. An answer asked for in
    // this frame waits even with no delay, so a save always comes between the change and its
    // delivery.
    const auto firstDue = std::stable_partition(m_answers.begin(), m_answers.end(), [](const Answer& answer) {
        return answer.secondsLeft > 0 || answer.askedInFrame == Time::Frame();
    });
    // The due answers are taken out of the queue first, because a handler that asks anew adds to
    // m_answers and would upset a loop over it.
    std::vector<Answer> due(std::make_move_iterator(firstDue), std::make_move_iterator(m_answers.end()));
    m_answers.erase(firstDue, m_answers.end());
    for (const Answer& answer : due) answer.deliver();  // which may ask anew
}

// `run` gives the answer, and `refuse` the one with a code. What a call changes is saved before anybody hears of it.
template <class T>
void GameServer::Handle(std::string_view call, Handler<T> handler, const std::function<GameServerAnswer<T>()>& run,
                        const std::function<GameServerAnswer<T>(const std::string& code)>& refuse) {
    using Kind = ServerFault::Kind;
    ServerFault fault = m_faults.Take(call);
    GameServerAnswer<T> answer;
    // A request that is refused or does not get through never runs, so it changes nothing. A lost
    // or garbled one does run: the account changes although the client hears of no success.
    if (fault.kind != Kind::Refused && fault.kind != Kind::NotReached) {
        // Has to happen here and not on delivery, because the callers' lambdas refer to their
        // arguments, which are gone by then.
        answer = run();
        m_mayHaveChanged = true;
    }
    switch (fault.kind) {
    case Kind::None:
    case Kind::Slow: break;
    case Kind::Lost:
        answer = {.error = "the request timed out"};
        fault.seconds = game_server::kPatience;
        break;
    case Kind::NotReached: answer = {.error = "no connection"}; break;
    // With a refuse function the code comes back as an ordinary answer in the server functions'
    // own form; without one it is the error text.
    case Kind::Refused: answer = refuse ? refuse(fault.text) : GameServerAnswer<T>{.error = fault.text}; break;
    case Kind::Garbled:
        // Only answers that are text can be garbled; sessions and accounts pass unchanged.
        if constexpr (std::is_same_v<T, std::string>) answer.value = fault.text;
        break;
    }
    m_answers.push_back({Time::Frame(), fault.seconds, [answer = std::move(answer), handler = std::move(handler)] {
                             if (handler) handler(answer);
                         }});
}

void GameServer::AuthenticateDevice(std::string_view, Handler<GameServerSession> handler) {
    LogIn("AuthenticateDevice", m_state.Device, "", std::move(handler));
}

// Whichever way the player signs in, it is the same player.
void GameServer::AuthenticateEmail(std::string_view, std::string_view, std::string_view userName,
                                   Handler<GameServerSession> handler) {
    LogIn("AuthenticateEmail", m_state.Player, userName, std::move(handler));
}
void GameServer::AuthenticateGoogle(std::string_view, Handler<GameServerSession> handler) {
    LogIn("AuthenticateGoogle", m_state.Player, "", std::move(handler));
}
void GameServer::AuthenticateFacebook(std::string_view, Handler<GameServerSession> handler) {
    LogIn("AuthenticateFacebook", m_state.Player, "", std::move(handler));
}

void GameServer::LogIn(std::string_view call, ServerAccount& account, std::string_view userName,
                       Handler<GameServerSession> handler) {
    Handle<GameServerSession>(call, std::move(handler), [&]() -> GameServerAnswer<GameServerSession> {
        // An account gets its id at the first sign-in. Later ones find it and keep the name,
        // whatever user name is given then.
        if (account.UserID.empty()) {
            // Who has played without signing in keeps what that has brought.
            if (ServerAccount& device = m_state.Device; &account == &m_state.Player)
                account = std::exchange(device, {.UserID = device.UserID, .UserName = device.UserName});
            // A new id is made even when the device's progress was just taken over, so that the
            // two accounts can be told apart by token. The device keeps its id and name but starts
            // afresh in all else.
            account.UserID = NewGuid();
            // Without a name the first eight characters of the id serve: an id starting with
            // 3f2a9c1e gives Knight-3f2a9c1e.
            account.UserName = userName.empty() ? "Knight-" + account.UserID.substr(0, 8) : userName;
        }
        // A session never ends, so the account's own id will do for a token.
        return {.value = GameServerSession{account.UserID, account.UserName, account.UserID, account.UserID}};
    });
}

ServerAccount* GameServer::AccountOf(const GameServerSession& session) {
    // An account that was never signed in has an empty id, so an empty token must be ruled out or
    // it would match that account.
    for (ServerAccount* account : {&m_state.Device, &m_state.Player})
        if (!session.token.empty() && session.token == account->UserID) return account;
    return nullptr;
}

void GameServer::UpdateAccount(const GameServerSession& session, std::string_view userName,
                               std::string_view displayName, Handler<Done> handler) {
    Handle<Done>("UpdateAccount", std::move(handler), [&]() -> GameServerAnswer<Done> {
        ServerAccount* account = AccountOf(session);
        if (!account) return {.error = "unknown session"};
        // Checked before either name is written, so a refused update changes neither. The display
        // name may be empty.
        if (userName.empty()) return {.error = "a user name is needed"};
        account->UserName = userName;
        account->DisplayName = displayName;
        return {.value = Done{}};
    });
}

void GameServer::GetAccount(const GameServerSession& session, Handler<GameServerAccount> handler) {
    Handle<GameServerAccount>("GetAccount", std::move(handler), [&]() -> GameServerAnswer<GameServerAccount> {
        const ServerAccount* account = AccountOf(session);
        if (!account) return {.error = "unknown session"};
        return {.value = GameServerAccount{account->UserID, account->UserName, account->DisplayName}};
    });
}

void GameServer::Rpc(const GameServerSession& session, std::string_view id, std::string payload,
                     Handler<std::string> handler) {
    // A payload that does not parse becomes a default JsonValue, which the check for an object
    // turns away later. It is parsed outside the lambda because a refusal needs the attributes
    // too.
    const JsonValue attributes = JsonValue::Parse(payload).value_or(JsonValue());
    const auto run = [&]() -> GameServerAnswer<std::string> {
        ServerAccount* account = AccountOf(session);
        if (!account) return {.error = "unknown session"};
        const ServerFunction* function = FindServerFunction(id);
        if (!function) return {.error = fmt::format("there is no function {}", id)};
        if (!attributes.As<JsonValue::Object>()) return {.error = "the payload is no JSON object"};
        // A clock that was ahead on the first day must not keep the rivals where they are.
        if (m_state.PlayerSince == DateTime() || m_state.PlayerSince > Now()) m_state.PlayerSince = Now().Date();
        // PlayerSince holds a date without a time, so the count rises at midnight and not a full
        // day after the first call. The rivals are brought up to date before the function runs,
        // since it may read their levels or scores.
        ServerRivals::LetRise((Now() - m_state.PlayerSince).Days());
        // Only the signed-in account gets rewards here, and it gets them before the function sees
        // it.
        if (account == &m_state.Player) ServerRewards::GrantWhatIsDue(*account, Now());
        return {.value = function->run({*account, Now(), attributes}).ToJson()};
    };
    // A refusal set as a fault has the same shape as one from the function itself, so the client
    // handles both alike.
    Handle<std::string>(id, std::move(handler), run, [&](const std::string& code) -> GameServerAnswer<std::string> {
        return {.value = ServerRefusal(id, attributes, code).ToJson()};
    });
}

void GameServer::SaveChanges() {
    std::string text = game_server::TextOf(m_state);
    // If saving fails, m_saved keeps the older text, so the next call still sees a difference and
    // tries again.
    if (text == m_saved || !ZRFile::Save(kFileName, text)) return;
    m_saved = std::move(text);
}
