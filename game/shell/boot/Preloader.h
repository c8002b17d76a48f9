#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/scene/Component.h"
#include "game/foundation/text/ZRLanguages.h"

struct PreloaderLanguage {
    static void Describe(Fields<PreloaderLanguage>& f);
    ZRLanguage GetLanguage() const { return m_lang; }
    const std::vector<std::string>& GetStrings() const { return m_strings; }

    ZRLanguage m_lang = ZRLanguage::None;
    std::vector<std::string> m_strings;  // in the order of the ids
};

// The few texts that are shown before the text system is up, in the device's language, or in English.
class PreloaderLocs final : public DataAsset {
public:
    static void Describe(Fields<PreloaderLocs>& f);
    static PreloaderLocs* GetInstance();  // the running preloader's

    std::string GetString(std::string_view stringId);  // what is wrong, in capitals, where the table is faulty

private:
    std::vector<std::string> m_stringIds;
    std::vector<PreloaderLanguage> m_languages;

    ZRLanguage m_currentLanguage = ZRLanguage::None;
};

// Fills the label beside it from that table.
class PreloaderLocsTextID final : public Component {
public:
    static void Describe(Fields<PreloaderLocsTextID>& f);
    void UpdateString();
    void OnFirstFrame() override { UpdateString(); }

private:
    std::string m_TextID;
};

// The game's first scene, small enough to be there at once. It loads the boot scene.
class Preloader final : public Component {
public:
    static void Describe(Fields<Preloader>& f);
    static Preloader* GetInstance() { return s_instance; }
    static PreloaderLocs* GetLocsInstance() { return s_instance ? s_instance->m_preloaderLocalisation.get() : nullptr; }

    static void QuitButton();

    void OnCreated() override;
    void OnFirstFrame() override;

private:
    static inline Ref<Preloader> s_instance;

    std::shared_ptr<PreloaderLocs> m_preloaderLocalisation;
};
