#pragma once

#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/scene/Component.h"
#include "game/foundation/data/ZRXmlResource.h"
#include "game/ui/widgets/ZRUICustomLayout.h"

class TextLabel;

enum class NewsAction { None, GoToScreen, Purchase, OpenWebsite };
ENUM_NAMES(NewsAction, None, GoToScreen, Purchase, OpenWebsite);

// One page of the news screen, which may have a button.
struct NewsScene {
    static void Describe(Fields<NewsScene>& f);

    bool HasAction() const { return Action != NewsAction::None; }
    void DoAction() const;

    int Index = 0;  // for the mark of what has been read
    NewsAction Action = NewsAction::None;
    std::string ActionData;  // a screen, a product of the store or an address
    float ButtonWidth = 0;   // canvas units
    ZRUICustomLayoutScene CustomScene;
};

// The pages of the news screen, by rising index, from assets/data/InterventionData.xml.
class NewsData final : public ZRXmlResource {
public:
    static void Describe(Fields<NewsData>& f);

    std::vector<NewsScene> NewsSceneList;
};

// The badge that counts the unread pages, and is hidden without any.
class NewsHolder final : public Component {
public:
    static void Describe(Fields<NewsHolder>& f);
    void Refresh();

private:
    Ref<TextLabel> m_numberText;
};
