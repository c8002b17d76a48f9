#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "game/ui/dialogs/ZRUIDialogBase.h"

// The small dialogs that belong to no one screen.

class RawImage;
class TextLabel;
class Texture;
class ZRPhotoCapture;

// The base of those that an intervention shows.
class UIDialog_Intervention : public ZRUIDialogBase {
public:
    static void Describe(Fields<UIDialog_Intervention>& f);
    void CloseAndClearIntervention();
};

// Asks the player to rate the game. One who has declined often enough may decline for good.
class UIDialog_ReviewGame final : public UIDialog_Intervention {
public:
    static void Describe(Fields<UIDialog_ReviewGame>& f);

    using ZRUIDialogBase::Open;
    void Open() override;
    void Close() override;
    void OnPressedYes();
    void OnPressedNo();
    void OnPressedNever();

private:
    Ref<RawImage> m_leftKnightImg, m_middleKnightImg, m_righttKnightImg;
    Ref<SceneObject> m_rateNeverButton;
};

// One paragraph.
class UIDialog_Info final : public ZRUIDialogBase {
public:
    static void Describe(Fields<UIDialog_Info>& f);
    void SetUp(std::string_view stringID);

private:
    Ref<TextLabel> m_descriptionText;
};

// Shows a photo. This platform has nowhere to send it, so every button only closes.
class UIDialog_TakenPhoto final : public ZRUIDialogBase {
public:
    static void Describe(Fields<UIDialog_TakenPhoto>& f);

    void SetPhotoImage(std::shared_ptr<Texture> photo);
    void SetCapture(ZRPhotoCapture*) {}
    void SavePhoto() { Close(); }
    void PostPhoto_Facebook() { Close(); }
    void PostPhoto_Twitter() { Close(); }

private:
    Ref<RawImage> m_photoImage;
};

// The platform's own alert box. A desktop shows none.
struct UIAlert {
    static void ShowAlert(std::string_view /*title*/, std::string_view /*message*/,
                          std::span<const std::string> /*buttons*/) {}
};
