#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/shell/frontend/UIFrontEndScreen.h"

// The small screens around the home screen.

class Button;
class NewsData;
class TextLabel;
class QuestsNPC;
class UIQuestPanel;
class ZRUICreditsScroll;
class ZRUICustomLayoutGroup;

// A panel for each quest slot, beside the quartermaster.
class UIScreen_Quests final : public UIFrontEndScreen {
public:
    static void Describe(Fields<UIScreen_Quests>& f);
    static UIScreen_Quests* GetInstance() { return s_instance; }

    void BeginEnter() override;
    void Enter() override;
    void Exit() override;
    void OnLoaded() override { s_instance = this; }
    void OnApplicationResumed() override;

private:
    void ShowPanels();
    static QuestsNPC* FindQuestGiver();

    static inline Ref<UIScreen_Quests> s_instance;

    Ref<UIQuestPanel> m_questPanelTemplate;

    std::vector<Ref<UIQuestPanel>> m_questPanels;
};

// The knight's gear score and what it adds up to.
class UIScreen_Profile final : public UIFrontEndScreen {
public:
    static void Describe(Fields<UIScreen_Profile>& f);
    void Enter() override;

private:
    Ref<TextLabel> m_values1;  // toughness, strength, critical chance and critical damage, a line each
    Ref<TextLabel> m_values2;
    Ref<TextLabel> m_gearScoreText;
};

// The pages of "NewsData".
class UIScreen_News final : public UIFrontEndScreen {
public:
    static void Describe(Fields<UIScreen_News>& f);

    void NextButtonPressed() { TurnTo(m_newsIndex + 1); }
    void PreviousButtonPressed() { TurnTo(m_newsIndex - 1); }
    void ActionButtonPressed();

    void Enter() override;

private:
    int PageCount() const;
    void TurnTo(int index);

    Ref<ZRUICustomLayoutGroup> m_customLayoutContainer;
    std::vector<Ref<SceneObject>> m_shownWithoutNews;
    Ref<Button> m_nextButton, m_prevButton;

    std::shared_ptr<NewsData> m_newsData;
    int m_newsIndex = 0;
};

class UIScreen_Credits final : public UIFrontEndScreen {
public:
    static void Describe(Fields<UIScreen_Credits>& f);
    void Enter() override;

private:
    Ref<ZRUICreditsScroll> m_creditsScroll;
};

// Stands in for a web view: it shows pages that come with the game, such as the terms of use.
class UIScreen_WebPage final : public UIFrontEndScreen {
public:
    static void Describe(Fields<UIScreen_WebPage>& f);
    static void ProvideURL(std::string url);

    void ShowPage(std::string_view textID);  // from its top

private:
    Ref<TextLabel> m_displayText;  // with a ZRTextStringID beside it
};

// What is new since the version that the player last ran.
class UIScreen_UpdateInfo final : public UIFrontEndScreen {
public:
    static void Describe(Fields<UIScreen_UpdateInfo>& f);
};
