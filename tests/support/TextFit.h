#pragma once

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/canvas/UIRect.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/foundation/text/ZRText.h"
#include "game/ui/screens/UINavButton.h"

// Those that are shown on it or below it.
inline void ExpectTextsToFit(const SceneObject& page) {
    constexpr float kSlack = 1;  // canvas units
    for (const TextLabel* label : page.GetAllBelow<TextLabel>()) {
        const Vec2 excess = label->TextBounds().Size() - label->GetRect().Size();
        EXPECT_LT(std::max(excess.x, excess.y), kSlack) << label->Object().Path() << ": " << label->Text();
        EXPECT_NE(label->Text(), ZRText::kMissing) << label->Object().Path();
        EXPECT_NE(label->Text(), GameText::Get("STR_UNKNOWN")) << label->Object().Path();
    }
}

// The colours of ore, gold and medals can't be read on a button that is filled with amber.
inline void ExpectInkOnAmber(const SceneObject& page) {
    for (const UINavButton* button : page.GetAllBelow<UINavButton>()) {
        const Image* plate = button->Object().Get<Image>();
        if (!plate || !plate->GetSprite() || plate->GetSprite()->AssetName() != "ButtonAmber") continue;
        for (const TextLabel* label : button->Object().GetAllBelow<TextLabel>())
            EXPECT_EQ(label->Text().find("<#"), label->Text().find(GameText::GetInkOnAmberColor())) << label->Text();
    }
}
