#pragma once

#include <array>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "engine/core/Signal.h"
#include "engine/math/Color.h"
#include "engine/scene/Component.h"
#include "game/items/Forward.h"
#include "game/items/knight/KnightModel.h"
#include "game/items/look/WargearSlotState.h"
#include "game/items/look/WargearTexturerCache.h"

class Animator;
class KnightMaterialHack;
class WargearTexturer;
struct KnightStateSlot;

// The dresser: it makes a knight's model look like a knight state. It hangs helm and weapons on the model, has the
// paint baked, and gives the model materials of its own. Whatever is missing is left off without a word.
class WargearManager final : public Component {
public:
    static constexpr std::string_view c_helmetLensColourKey = "c_HelmetLensColourOverride";  // in the Preferences
    static constexpr std::string_view c_helmetEyeGlowObjKey = "Knight_Eyes_Forward_Glow";
    static constexpr std::array<std::string_view, 5> m_aStanceTriggers = {
        "Photo_Pose01", "Photo_Pose02", "Photo_Pose03", "Photo_Pose04", "Photo_Pose05"};

    static void Describe(Fields<WargearManager>& f);
    WargearManager();
    ~WargearManager() override;

    void SetInstance(KnightInstance instance) { m_knightInstance = instance; }
    TexCacheKnightInstance GetTexCacheKnightInst() const;

    // Dressing. In the front end the parts come without their behaviour: a gun is only looked at.
    void Init(std::shared_ptr<KnightState> knightState, SceneObject* knightRoot, SceneObject* knightReflection,
              bool isFrontEnd);
    void RefreshKnight();  // does only what has changed
    void Reinit();         // bakes and assigns everything again
    // The paths of what dressing that knight usually reads, for a ReadAhead.
    static std::vector<std::string> FilesToDress(const KnightState& state);
    void InitMaterials();
    void RebakeMainTexture();
    void OnExitFE();  // after these two, refreshes leave the model alone until the next Init
    void OnExitGame() { m_isInitialised = false; }

    void SetKnightState(std::shared_ptr<KnightState> state) { m_knightState = std::move(state); }
    const std::shared_ptr<KnightState>& GetKnightState() const { return m_knightState; }
    SceneObject* GetKnightRoot() const { return m_knightRoot; }
    std::shared_ptr<Texture> GetMainTexture() const;
    const WargearSlotState& GetSlotState(ItemSlot slot) const;  // not for None
    static void ClearKeyWordOnMaterialsRecursively(std::span<const std::string_view> keywords, const SceneObject& t);

    // Showing off
    void PulseSlot(ItemSlot slot);  // a highlight that fades in a second
    static void SetMaterialGlow(Material* mtl, bool enable, Color glow);
    void PlayEquippedAnim(ItemSlot slot);
    void SetStanceAnim(int idx);  // from 1; 0 for none
    void ClearStanceAnim();       // and stands idle at once
    void PlayARDemoSequence();

    // The helm. Lens colours are "ORANGE", "BLUE", "GREEN" and "PURPLE"; without one, it is the player's choice.
    void RefreshHelmEyes();  // in a tenth of a second
    static void FindHelmLensRenderers(const SceneObject& attachPoint, std::string_view objectKey,
                                      std::optional<std::string> colour = {});
    static void ChangeHelmLensColour(std::string_view colour, const SceneObject& glowObj, const SceneObject& eyesObj);
    void SetEquippedHelmModel(std::string_view helmID);  // "NONE" for the helm's own. The caller refreshes.
    std::string GetEquippedHelmModelID() const;
    std::string GetHelmModelBeforeReset() const;  // empty unless the helm went back to its own
    bool IsHelmOfLivery() const;                  // which hides the shape of the knight's own

    void OnFrame(float dt) override;

    Signal<> OnKnightRefresh;  // at the start of every refresh

private:
    static constexpr const char* m_ironsunderHelmetID = "AT10";
    static constexpr const char* m_ostrevanSelvaneHelmetID = "AT1_M";
    static constexpr const char* m_ostrevanThessynHelmetID = "AT1_Q";
    static constexpr const char* m_zovovHelmetID = "AT1_C";
    static constexpr const char* m_VardrethHelmetID = "AT1_D";

    struct ModelChoice {
        std::string setId;
        bool helmPosTweak = false;
    };

    bool ShowsActiveKnight() const;  // not another player's, say, on his page
    // Each of these says whether the textures have to be baked anew.
    bool TakeKnightWideLook();
    bool RefreshSlot(WargearSlotState& slot);
    bool TakeLivery(WargearSlotState& slot, const KnightStateSlot& worn) const;
    bool TakeModel(WargearSlotState& slot, const KnightStateSlot& worn);

    ModelChoice ChooseForFamily(ItemSlot slot, std::string setId) const;
    void AttachModel(WargearSlotState& slot, const ModelChoice& choice);
    static void FindAndInstanceNonCustomisableMaterials(WargearSlotState& slot, const SceneObject& instance);
    void BakeTextures();
    void AssignMaterials();
    void AssignMaterialsRecursive(const SceneObject& root, std::span<const std::shared_ptr<Material>> templates,
                                  bool isKnightReflection) const;
    std::shared_ptr<Material> FamilyMaterial() const;
    std::span<const std::shared_ptr<Material>> TemplateMaterials() const;

    static void SetSlotGlow(const WargearSlotState& slot, bool enable, Color glow);
    std::vector<Animator*> Animators() const;  // of the model and its reflection
    Routine RecolourLensesSoon();
    static Routine WaitForTime(int msToWait);

    KnightInstance m_knightInstance = KnightInstance::Count;
    bool m_isInitialised = false;
    bool m_isMaterialsInitialised = false;
    std::unique_ptr<WargearTexturer> m_texturer;
    bool m_isFrontEnd = false;
    std::shared_ptr<KnightState> m_knightState;
    Ref<SceneObject> m_knightRoot;
    Ref<SceneObject> m_knightReflectionRoot;
    std::array<WargearSlotState, kWornSlots.size()> m_slotState;
    std::string m_currentTrimColor, m_currentSpecialLivery, m_currentPattern, m_currentPatternLayout, m_currentEmblem;
    bool m_bForceReassignMaterials = true;
    Ref<Animator> m_powerFistAnimator;
    KnightModel::MeshType m_previousKnightMesh = KnightModel::MeshType::None;
    Ref<KnightMaterialHack> m_knightMaterialHack;
};

// The dressers of the player's knight and of the opponent's. They are made when first asked for, and outlast scenes.
class WargearManagers {
public:
    static WargearManager& Get(KnightInstance instance);
    static void OnExitGame();
    static void OnExitFE();

private:
    static inline std::array<Ref<WargearManager>, static_cast<size_t>(KnightInstance::Count)> s_instances;
};
