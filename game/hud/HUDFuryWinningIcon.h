#pragma once

#include <memory>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class HUDFuryMeter;
class Image;
class Material;

// The sign between the two fury meters, which burns in the colour of the knight that leads.
class HUDFuryWinningIcon final : public Component {
public:
    static constexpr int c_neutral = 0, c_playerWinning = 1, c_opponentWinning = -1;

    static void Describe(Fields<HUDFuryWinningIcon>& f);

    int GetWinningParty() const;

    void OnFrame(float dt) override;

private:
    Ref<HUDFuryMeter> m_playerFuryMeter, m_opponentFuryMeter;
    Ref<Image> m_FuryIcon, m_fireImage;
    Color m_playerColour, m_OpponentColour, m_neutralColour;
    std::shared_ptr<Material> m_playerFireMaterial, m_OpponentFireMaterial;
};
