#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class CharacterEffect;

// The axis of the attach point along which an effect's own y points.
enum class CharacterEffectOrientation { X, Y, Z, NegativeX, NegativeY, NegativeZ };
ENUM_NAMES(CharacterEffectOrientation, X, Y, Z, NegativeX, NegativeY, NegativeZ);

struct CharacterEffectListEntry {
    static void Describe(Fields<CharacterEffectListEntry>& f);

    std::string ID;
    Ref<SceneObject> Template;  // with a CharacterEffect
    Ref<SceneObject> AttachPoint;
    Vec3 AttachPos;
    Quat AttachRot;
    CharacterEffectOrientation Orient = CharacterEffectOrientation::Y;
    bool WorldSpace = false;         // stays where it began
    std::string SwapIDForPowerFist;  // played instead while the walker has a fist
};

// The effects that duels and cutscenes can play on a figure, by name.
class CharacterEffects final : public Component {
public:
    static void Describe(Fields<CharacterEffects>& f);

    void Init() {}
    void Spawn(std::string_view id);  // an unknown one plays nothing
    const CharacterEffectListEntry* FindByID(std::string_view id) const;
    void CleanUp();  // ends all that are running

    void OnFrame(float dt) override;

    std::vector<CharacterEffectListEntry> Effects;

private:
    std::vector<Ref<CharacterEffect>> m_ActiveEffects;
};
