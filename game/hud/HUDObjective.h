#pragma once

#include <string_view>

#include "engine/math/Color.h"
#include "game/foundation/runtime/ZRPoolable.h"
#include "game/mission/scripting/ObjectiveEnums.h"

class Image;
class Sprite;
class TextLabel;
class ZRTweener;

// An objective's line on the HUD: a sign, a caption and a value. After Deactivate it shows how the objective ended and
// then goes back to its pool by itself, so its objective forgets it there.
class HUDObjective : public ZRPoolable {
public:
    static constexpr float c_fDeactivateTime = 2;  // seconds

    static void Describe(Fields<HUDObjective>& f);

    virtual void Activate();
    virtual void Deactivate(bool success);
    void Init(std::string_view captionTextID);
    void SetIcon(std::shared_ptr<Sprite> sprite);  // none: the usual one

    void OnFrame(float dt) override;

    EHUDObjectiveLayout Layout = EHUDObjectiveLayout::KillCount;

private:
    Ref<ZRTweener> Tweener;
    Ref<Image> Icon;
    Ref<TextLabel> InfoLabel;
    std::shared_ptr<Sprite> ObjectiveIconImage, SuccessIconImage, FailureIconImage;
    Color IconColorNeutral, IconColorSuccess, IconColorFailure;

    float m_fDeactivateTimer = 0;
    bool m_bDeactivate = false;
};

class HUDObjectiveKillCount final : public HUDObjective {
public:
    static void Describe(Fields<HUDObjectiveKillCount>& f);
    void Refresh(std::string_view counter);

private:
    Ref<TextLabel> CounterLabel;
};

class HUDObjectiveTimer final : public HUDObjective {
public:
    static void Describe(Fields<HUDObjectiveTimer>& f);
    void Refresh(float seconds);

private:
    Ref<TextLabel> CounterLabel;
};

class HUDObjectiveHealthBar final : public HUDObjective {
public:
    static void Describe(Fields<HUDObjectiveHealthBar>& f);
    void Refresh(float fraction);

private:
    Ref<Image> m_healthBar;
};

class HUDObjectivePercentageBar final : public HUDObjective {
public:
    static void Describe(Fields<HUDObjectivePercentageBar>& f);
    void Refresh(float fraction);

private:
    Ref<TextLabel> CounterLabel;
    Ref<Image> BarFill;
};
