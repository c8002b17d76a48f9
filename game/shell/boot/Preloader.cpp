#include "game/shell/boot/Preloader.h"

#include <algorithm>

#include "engine/app/Engine.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/DeviceBridges.h"
#include "game/presentation/rendering/WarmUps.h"

void PreloaderLanguage::Describe(Fields<PreloaderLanguage>& f) {
    FIELD(m_lang);
    FIELD(m_strings);
}

void PreloaderLocs::Describe(Fields<PreloaderLocs>& f) {
    f.Base<DataAsset>();
    FIELD(m_stringIds);
    FIELD(m_languages);
}

PreloaderLocs* PreloaderLocs::GetInstance() { return Preloader::GetLocsInstance(); }

std::string PreloaderLocs::GetString(std::string_view stringId) {
    if (m_currentLanguage == ZRLanguage::None) m_currentLanguage = ZRLanguages::systemZRLanguage();
    if (m_stringIds.empty()) return "NO DATA";
    const auto id = std::ranges::find(m_stringIds, stringId);
    if (id == m_stringIds.end()) return std::string(stringId);

    const auto rowOf = [this](ZRLanguage language) {
        return std::ranges::find(m_languages, language, &PreloaderLanguage::GetLanguage);
    };
    auto language = rowOf(m_currentLanguage);
    if (language == m_languages.end()) language = rowOf(ZRLanguage::en_GB);
    if (language == m_languages.end()) return "LANGUAGE NOT FOUND";
    const auto index = static_cast<size_t>(id - m_stringIds.begin());
    return index < language->GetStrings().size() ? language->GetStrings()[index] : "STRING LIST LENGTH MISMATCH!";
}

void PreloaderLocsTextID::Describe(Fields<PreloaderLocsTextID>& f) {
    f.Base<Component>();
    FIELD(m_TextID);
}

void PreloaderLocsTextID::UpdateString() {
    TextLabel* label = Object().Get<TextLabel>();
    PreloaderLocs* table = PreloaderLocs::GetInstance();
    if (label && table) label->SetText(table->GetString(m_TextID));
}

void Preloader::Describe(Fields<Preloader>& f) {
    f.Base<Component>();
    FIELD(m_preloaderLocalisation);
    OPERATION(QuitButton);
}

void Preloader::QuitButton() { Engine::Instance().Quit(); }

void Preloader::OnCreated() {
    s_instance = this;
    ZRAndroid::RequestPermission({"android.permission.RECORD_AUDIO"}, 0);
}

void Preloader::OnFirstFrame() {
    WarmUps::ForScreens();  // begun here, so that the splash has its draws by the time that it shows
    Scenes::LoadAsync("BootScene");
}
