#include "game/ui/widgets/ZRUICustomLayout.h"

#include "engine/canvas/RawImage.h"
#include "engine/canvas/UIRect.h"
#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/render/Texture.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/ZRIStringTokenReplacer.h"
#include "game/foundation/text/ZRText.h"

namespace {
struct CustomLayouts {
    const ZRIStringTokenReplacer* s_stringReplacer = nullptr;
    ZRUICustomLayoutScene m_currentScene;
    int m_currentSceneIndex = 0;
};
}  // namespace

void ZRUICustomLayoutScene::Describe(Fields<ZRUICustomLayoutScene>& f) {
    FIELD(Name);
    FIELD(Layout);
    FIELD(Images);
    FIELD(StringsBlock);
    FIELD(Strings);
    FIELD(AudioBank);
}

void ZRUICustomLayout::Describe(Fields<ZRUICustomLayout>& f) {
    f.Base<Component>();
    FIELD(LayoutName);
    FIELD(m_images);
    FIELD(m_texts);
}

void ZRUICustomLayout::RegisterTokenReplacer(const ZRIStringTokenReplacer* replacer) {
    PerRun<CustomLayouts>().s_stringReplacer = replacer;
}

void ZRUICustomLayout::Open(const ZRUICustomLayoutScene& scene) {
    Object().SetActive(true);
    for (size_t i = 0; i < std::min(m_images.size(), scene.Images.size()); ++i)
        if (m_images[i]) m_images[i]->SetTexture(Assets::Load<Texture>(scene.Images[i]));

    const ZRIStringTokenReplacer* replacer = PerRun<CustomLayouts>().s_stringReplacer;
    for (size_t i = 0; i < std::min(m_texts.size(), scene.Strings.size()); ++i) {
        if (!m_texts[i] || scene.Strings[i].empty()) continue;
        const std::string& text = ZRText::Get(scene.StringsBlock, scene.Strings[i]);
        m_texts[i]->SetText(replacer ? replacer->ReplaceTokens(text) : text);
    }
}

void ZRUICustomLayoutWithButton::Describe(Fields<ZRUICustomLayoutWithButton>& f) {
    f.Base<ZRUICustomLayout>();
    FIELD(m_button);
}

void ZRUICustomLayoutWithButton::SetButtonActive(bool active, float width) {
    if (!m_button) return;
    m_button->SetActive(active);
    if (!active) return;
    UIRect::Of(*m_button).SetSize(Axis::Horizontal, width);
    if (m_button->ChildCount() > 0) UIRect::Of(m_button->Child(0)).SetSize(Axis::Horizontal, width);
}

void ZRUICustomLayoutGroup::Describe(Fields<ZRUICustomLayoutGroup>& f) {
    f.Base<Component>();
    FIELD(m_groups);
}

void ZRUICustomLayoutGroup::Open(const ZRUICustomLayoutScene& scene) {
    auto& layouts = PerRun<CustomLayouts>();
    layouts.m_currentScene = scene;
    for (int i = 0; i < std::ssize(m_groups); ++i) {
        if (!m_groups[i]) continue;
        m_groups[i]->Object().SetActive(false);
        if (m_groups[i]->LayoutName != scene.Layout) continue;
        layouts.m_currentSceneIndex = i;
        m_groups[i]->Open(scene);
    }
}

ZRUICustomLayout* ZRUICustomLayoutGroup::GetLayout(int index) const {
    return index >= 0 && index < std::ssize(m_groups) ? m_groups[index].Get() : nullptr;
}

ZRUICustomLayout* ZRUICustomLayoutGroup::GetCurrentLayout() const {
    return GetLayout(PerRun<CustomLayouts>().m_currentSceneIndex);
}
