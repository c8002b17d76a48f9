#pragma once

#include <memory>

#include "engine/core/PerRun.h"
#include "engine/math/Color.h"
#include "game/gamedata/hub/GameDataEnums.h"
#include "game/items/ItemEnums.h"

class Sprite;

enum class EUICrateIcon { Quality0, Quality1, Quality2, Quality3, Quality4, Quality5 };
enum class EMiscUIIcon { GenericCrate, GenericCrateCutout, VIPToken };
enum class ERewardBackings {
    Ore,
    Gold,
    Blessings,
    Crate_Green,
    Crate_Blue,
    Crate_Purple,
    Crate_Orange,
    Crate_Uncoloured
};

// The pictures and key colours that the screens share. What it lacks is no picture, and white.
class UIIcons {
public:
    static const UIIcons& GetInstance() { return PerRun<UIIcons>(); }

    std::shared_ptr<Sprite> GetWargearIconSmall(ItemSubType, bool /*cutout*/) const { return nullptr; }
    std::shared_ptr<Sprite> GetCrateIcon(EUICrateIcon) const { return nullptr; }
    std::shared_ptr<Sprite> GetConsumableIcon(EConsumable) const { return nullptr; }
    Color GetConsumableIconColour(EConsumable) const { return Color::White(); }
    std::shared_ptr<Sprite> GetCurrencyIcon(ECurrencyType) const { return nullptr; }
    Color GetCurrencyIconColour(ECurrencyType) const { return Color::White(); }
    std::shared_ptr<Sprite> GetMiscIcon(EMiscUIIcon) const { return nullptr; }
    Color GetMiscIconColour(EMiscUIIcon) const { return Color::White(); }
    std::shared_ptr<Sprite> GetRewardBacking(ERewardBackings) const { return nullptr; }
    std::shared_ptr<Sprite> GetCollectableTokenIcon(int /*rank*/) const { return nullptr; }
    std::shared_ptr<Sprite> GetCollectableTokenBackground(int /*rank*/) const { return nullptr; }
};
