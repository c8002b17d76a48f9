#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"

class RawImage;
class TextLabel;
class ZRIStringTokenReplacer;

// What a news item, a story scene or a pop-up shows, and in which layout.
struct ZRUICustomLayoutScene {
    static void Describe(Fields<ZRUICustomLayoutScene>& f);

    std::string Name;
    std::string Layout;
    std::vector<std::string> Images;  // paths of textures, in the order of the layout's images
    std::string StringsBlock;
    std::vector<std::string> Strings;  // ids, in the order of its texts; an empty one leaves that text
    std::string AudioBank;
};

// An arrangement of pictures and texts that is filled from such a record.
class ZRUICustomLayout : public Component {
public:
    static void Describe(Fields<ZRUICustomLayout>& f);
    static void RegisterTokenReplacer(const ZRIStringTokenReplacer* replacer);  // it must last the run

    virtual void Open(const ZRUICustomLayoutScene& scene);

    std::string LayoutName;

protected:
    std::vector<Ref<RawImage>> m_images;
    std::vector<Ref<TextLabel>> m_texts;
};

class ZRUICustomLayoutWithButton : public ZRUICustomLayout {
public:
    static void Describe(Fields<ZRUICustomLayoutWithButton>& f);

    void SetButtonActive(bool active, float width);

private:
    Ref<SceneObject> m_button;
};

// Several layouts, of which those that a record names are shown.
class ZRUICustomLayoutGroup : public Component {
public:
    static void Describe(Fields<ZRUICustomLayoutGroup>& f);

    virtual void Open(const ZRUICustomLayoutScene& scene);
    ZRUICustomLayout* GetLayout(int index) const;
    ZRUICustomLayout* GetCurrentLayout() const;

private:
    std::vector<Ref<ZRUICustomLayout>> m_groups;
};
