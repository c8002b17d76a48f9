#pragma once

#include <memory>
#include <string_view>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class GameDataChallenge;
class Image;
class Sprite;
class TextLabel;

// Says in one line whether the knight, as it is dressed, may go on a mission, and if not, what is too weak. Patrols
// that threaten more than it can bear are marked, and a mission that cannot be played yet says so.
class UIMissionFitness final : public Component {
public:
    static void Describe(Fields<UIMissionFitness>& f);

    void ShowFor(GameDataChallenge& challenge, bool canBePlayed);  // of the selected challenge

private:
    void Show(std::string_view verdict, const std::shared_ptr<Sprite>& sign, const Color& color);

    Ref<TextLabel> m_text;
    Ref<Image> m_sign;
    std::shared_ptr<Sprite> m_fitSign, m_unfitSign, m_riskySign;
    Color m_fitColour = Color::White(), m_unfitColour = Color::White(), m_riskyColour = Color::White();
};
