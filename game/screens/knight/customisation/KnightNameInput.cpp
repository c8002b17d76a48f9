/*
 * Takes the knight's name from the device keyboard. OpenTextEntry opens it and switches the
 * virtual cursor off; OnFrame then polls it, filters each change and, once it has closed, may pass
 * the text to ConfirmName, which shows, stores and saves the name. A set m_kb marks an entry in
 * progress, and CloseKeyboard ends it and brings the cursor back.
 */
#include "game/screens/knight/customisation/KnightNameInput.h"

#include <algorithm>

#include "engine/core/Strings.h"
#include "engine/data/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/text/TextLabel.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/services/platform/PlatformServices.h"
#include "game/shell/widgets/DeviceKeyboard.h"
#include "game/ui/input/ZRVirtualCursor.h"

namespace knight_name_input {

constexpr std::string_view kAllowed = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789_-!";
constexpr size_t kShortestName = 3;

// Cuts UTF-8 text after count characters without splitting one. Bytes of the form 10xxxxxx
// continue a character, so two characters of "éa" take three bytes.
std::string_view FirstCharacters(std::string_view text, int count) {
    size_t end = 0;
    const auto continuesCharacter = [&] { return (static_cast<unsigned char>(text[end]) & 0xC0) == 0x80; };
    for (; count > 0 && end < text.size(); --count) {
        ++end;
        while (end < text.size() && continuesCharacter()) ++end;
    }
    return text.substr(0, end);
}

}  // namespace knight_name_input

void KnightNameInput::Describe(Fields<KnightNameInput>& f) {
    f.Base<Component>();
    FIELD(m_nameDisplayText).Required();
    FIELD(m_inputField);
    FIELD(m_placeholderText);
    FIELD(m_onConfirmed);
    OPERATION(OpenTextEntry);
}

void KnightNameInput::OpenTextEntry() {
    if (m_kb) return;
    m_kb = &DeviceKeyboard::Open("", "...");
    m_previousText.clear();
    ZRVirtualCursor::SetAvailable(false);
}

void KnightNameInput::OnFrame(float) {
    if (!m_kb) return;
    if (m_kb->Text() != m_previousText) {
        // Keeps the text as typed, not as filtered. If "Sir Bo" becomes "SirBo", the next frame
        // sees a difference and filters once more, which changes nothing, and then it rests. This
        // runs before the check for closing, so the last change is filtered too.
        m_previousText = m_kb->Text();
        m_kb->SetText(FilterName(m_previousText));
    }
    if (m_kb->IsOpen()) return;
    // A tap beside it confirms as well, but must not turn a name that is too short into the default.
    if (m_kb->IsDone() || m_kb->Text().size() >= knight_name_input::kShortestName) ConfirmName(m_kb->Text());
    CloseKeyboard();
}

void KnightNameInput::CloseKeyboard() {
    // OnDisabled comes here even when no entry is open, and the cursor must then be left as it is.
    if (!m_kb) return;
    m_kb->Close();
    m_kb = nullptr;
    ZRVirtualCursor::SetAvailable(true);
}

std::string KnightNameInput::FilterName(std::string_view name) {
    // The limit is applied before unwanted characters go, so they use up room: "Sir Bo Knight" is
    // cut to "Sir Bo Knigh" and ends as "SirBoKnigh".
    std::string kept(Strings::Trim(knight_name_input::FirstCharacters(name, CharacterLimit)));
    std::erase_if(kept, [](char c) { return knight_name_input::kAllowed.find(c) == std::string_view::npos; });
    return kept;
}

void KnightNameInput::ConfirmName(std::string_view name) {
    GameData& data = GameData::GetInstance();
    GameDataPlayer& player = data.GetPlayerData();
    // An empty name keeps the current one, while one or two bytes, such as "Al", give the default
    // name.
    std::string confirmed(name.empty() ? std::string_view(player.GetKnightName()) : name);
    if (confirmed.size() < knight_name_input::kShortestName) confirmed = GameDataPlayer::GetDefaultKnightName();
    m_nameDisplayText->SetPlainText(confirmed);
    player.SetKnightName(std::move(confirmed));
    data.RequestSaveGame();
    StartRoutine(RestoreImmersiveMode());
    m_onConfirmed.Emit();
}

Routine KnightNameInput::RestoreImmersiveMode() {
    constexpr int kFrames = 5;
    constexpr float kSeconds = 0.5f;
    // OnFrame closes the keyboard only after ConfirmName has started this routine, so the wait
    // lets that happen before immersive mode is turned on again.
    co_await Wait::Frames(kFrames);
    co_await Wait::Seconds(kSeconds);
    DeviceUtils::EnableImmersiveMode();
}
