#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "game/liveops/guidance/InterventionPopup.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"

class HUDMissionDialogPopup;
class HUDMissionDialogPopupAdjuster;

// A conversation in the front end: pages of one or two speakers, each turned by a touch once it is written.
class UIDialog_StoryPopup final : public ZRUIDialogBase {
public:
    static void Describe(Fields<UIDialog_StoryPopup>& f);

    // Queues one line by one speaker.
    static void ThrowFakeStoryPopup(std::string_view messageStrID, std::string_view character);

    void SetUp(const InterventionPopup& popup);
    using ZRUIDialogBase::Open;
    void Open() override;
    void Close() override;
    void TouchedScreen();
    void CloseAndClearIntervention();

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    enum class State { Normal, Delay, WaitForClear };

    struct Slot {
        Vec2 originalPosition;
        bool continuing = false;  // its speaker stays for the next page
    };

    void LoadVoices();
    void BeginTelling();
    bool HasMorePopups() const { return m_popupIndex < m_script.Strings.size(); }
    void OpenNextPopup();
    void ClosePopups();
    bool HaveSpeakersLeft() const;

    std::array<Ref<HUDMissionDialogPopup>, 2> m_dialogPopup;                  // by slot
    std::array<Ref<HUDMissionDialogPopupAdjuster>, 2> m_dialogPopupAdjuster;  // by slot
    std::array<Ref<SceneObject>, 2> m_continueHints;                          // by slot
    Vec2 m_singlePopupPosition;                                               // anchored

    InterventionPopup m_interventionPopup;
    ZRUICustomLayoutScene m_script;  // a whole number of pages, with a speaker for every text
    std::vector<Slot> m_slots;
    size_t m_popupsPerPage = 1;
    size_t m_popupIndex = 0;  // the next to open
    size_t m_focusIndex = 0;  // the next slot to fill
    State m_state = State::Normal;
    float m_timer = 0;  // seconds
};
