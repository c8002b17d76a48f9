#include "game/shell/Global.h"

#include "engine/scene/SceneObject.h"
#include "engine/widgets/KeyNavigation.h"
#include "game/presentation/rendering/ZRRenderTextureEffect.h"

ZRRenderTextureEffect_Blur& Global::GetBlurEffect(ScreenBlur2::EBlurLayer layer) {
    const bool ofGame = layer == ScreenBlur2::EBlurLayer::Game;
    Ref<ZRRenderTextureEffect_Blur>& blur = ofGame ? PerRun<Flow>().m_gameScreenBlur : PerRun<Flow>().m_uiScreenBlur;
    if (!blur) {
        SceneObject& holder = SceneObject::Create(ofGame ? "[GameScreenBlur]" : "[UIScreenBlur]");
        holder.KeepAcrossScenes();
        blur = &holder.Add<ZRRenderTextureEffect_Blur>();
    }
    return *blur;
}

bool Global::BackButtonPressed() {
    return KeyNavigation::BackWentDown() && PerRun<Flow>().backKeyUsedIn != Time::Frame();
}
