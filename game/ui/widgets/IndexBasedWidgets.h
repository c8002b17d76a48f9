#pragma once

#include <string>
#include <vector>

#include "game/foundation/text/ZRTextStringID.h"

class ZRSpriteToggle;

// Widgets that show what belongs to a number: page dots, step counts, the caption of a page.

class ZRUIIndexBasedTextBase : public ZRTextStringID {
public:
    static void Describe(Fields<ZRUIIndexBasedTextBase>& f);
    void TriggerRefresh(int index);

protected:
    int m_index = 0;
};

class ZRUIIndexBasedText : public ZRUIIndexBasedTextBase {
public:
    static void Describe(Fields<ZRUIIndexBasedText>& f);
    void RefreshTextFromStringID() override;

private:
    std::string m_rootStringID;
    bool m_appendIndexToStringId = false;  // or else the number goes into the text's {0}
    int m_indexOffset = 0;
};

class ZRUIIndexBasedTextFromList : public ZRUIIndexBasedTextBase {
public:
    static void Describe(Fields<ZRUIIndexBasedTextFromList>& f);
    void SetStringList(std::vector<std::string> ids) { m_stringIDs = std::move(ids); }
    void RefreshTextFromStringID() override;  // nothing for a number outside the list

private:
    std::vector<std::string> m_stringIDs;
};

class ZRUIIndexBasedSpriteToggler : public Component {
public:
    static void Describe(Fields<ZRUIIndexBasedSpriteToggler>& f);
    void TriggerRefresh(int index);  // that one on, the others off
    void SetTogglesManually(const std::vector<SceneObject*>& objects);

private:
    std::vector<Ref<ZRSpriteToggle>> m_spriteToggles;
};

// Tells the widgets above which marker of a scrolling list is the first at or beyond the world's zero.
class ZRUIScrollBasedUpdater : public Component {
public:
    static void Describe(Fields<ZRUIScrollBasedUpdater>& f);

    void Reset() { m_index = -1; }  // so that the first marker, too, is told of
    void SetMarkersManually(const std::vector<SceneObject*>& objects);
    int GetIndex() const { return m_index; }
    void Refresh(int index);

    void OnFrame(float dt) override;

private:
    bool m_vertical = false;
    std::vector<Ref<SceneObject>> m_markers;
    std::vector<Ref<ZRUIIndexBasedTextBase>> m_texts;
    std::vector<Ref<ZRUIIndexBasedSpriteToggler>> m_spriteTogglers;

    int m_index = 0;
};
