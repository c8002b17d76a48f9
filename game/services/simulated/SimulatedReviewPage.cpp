#include "game/services/simulated/SimulatedReviewPage.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"
#include "game/foundation/text/GameText.h"
#include "game/services/simulated/SimulatedPage.h"

void SimulatedReviewPage::Open() {
    AnswerLater([] {
        SimulatedPage& page = SimulatedPage::Open({.title = GameText::Get("STR_SIMULATED_REVIEW"),
                                                   .message = GameText::Get("STR_SIMULATED_REVIEW_ASK"),
                                                   .main = {GameText::Get("STR_OK")},
                                                   .back = {GameText::Get("STR_CANCEL")}});
        Template::Find("services/StarRow")->Copy({.parent = &page.Body()});
    });
}
