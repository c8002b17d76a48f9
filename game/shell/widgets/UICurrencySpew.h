#pragma once

#include "engine/math/Math.h"
#include "game/foundation/runtime/ZRPoolable.h"
#include "game/gamedata/hub/GameDataEnums.h"

class Image;

// One icon on its way to the currency bar: it bursts outwards, and is then drawn to its balance.
class UICurrencySpewInstance final : public ZRPoolable {
public:
    enum class SpawnSound { None, Regular2D, Heavy3D };  // the currency's clink, and the sound that ends a spew
    struct Flight {
        Vec3 localSrc, localDst;  // in the parent's space
        ECurrencyType type = ECurrencyType::Soft;
        float delay = 0;  // real seconds until it shows
        float life = 1;   // runs down by one to two per second
        SpawnSound sound = SpawnSound::None;
        float pitch = 1;
    };

    static void Describe(Fields<UICurrencySpewInstance>& f);
    void Init(const Flight& flight);
    void OnFrame(float dt) override;

private:
    void Process(float seconds);
    void Appear();

    Ref<Image> m_Image;

    Flight m_flight;
    Vec3 m_localMid;
    float m_lifeRemaining = 0;
    float m_rate = 1;
};

// Sends a shower of icons from a point on the screen to their balance on the currency bar.
class UICurrencySpew final : public Component {
public:
    static constexpr int DEFAULT_SPEW_NUMBER = 12;

    static void Describe(Fields<UICurrencySpew>& f);
    static UICurrencySpew* GetInstance() { return s_instance; }

    // Instantaneous: all set out together and land one after another. Otherwise each follows the one before.
    void Spew(ECurrencyType type, Vec3 worldFrom, bool instantaneous, int numberToSpew);
    void Spew(ECurrencyType type, const SceneObject& srcPos, Vec3 localOffset, bool instantaneous, int numberToSpew);
    void SpewAtMousePos(ECurrencyType type, bool instantaneous, int numberToSpew);
    void Reset();  // takes away those that are in the air

    void OnCreated() override;

private:
    static inline Ref<UICurrencySpew> s_instance;

    Ref<UICurrencySpewInstance> m_template;
    Ref<SceneObject> m_root;  // its parent
};
