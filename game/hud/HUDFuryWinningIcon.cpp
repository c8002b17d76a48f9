/*
 * Compares the two fury meters on each frame and colours the icon and its fire for the one that
 * leads.
 */
#include "game/hud/HUDFuryWinningIcon.h"

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "game/hud/HUDFuryMeter.h"

void HUDFuryWinningIcon::Describe(Fields<HUDFuryWinningIcon>& f) {
    f.Base<Component>();
    FIELD(m_playerFuryMeter).Required();
    FIELD(m_opponentFuryMeter).Required();
    FIELD(m_FuryIcon).Required();
    FIELD(m_fireImage).Required();
    FIELD(m_playerColour);
    FIELD(m_OpponentColour);
    FIELD(m_neutralColour);
    FIELD(m_playerFireMaterial);
    FIELD(m_OpponentFireMaterial);
}

// The sign of the difference decides, with no margin: 0.6 against 0.4 is a win for the player, and
// only exactly equal meters are neutral.
int HUDFuryWinningIcon::GetWinningParty() const {
    const float lead = m_playerFuryMeter->GetFuryPercentage() - m_opponentFuryMeter->GetFuryPercentage();
    return lead > 0 ? c_playerWinning : lead < 0 ? c_opponentWinning : c_neutral;
}

void HUDFuryWinningIcon::OnFrame(float) {
    const int party = GetWinningParty();
    // Set before the early return, so that the fire also goes out when the lead is lost. Its
    // material can then stay as it is, being hidden.
    m_fireImage->SetEnabled(party != c_neutral);
    if (party == c_neutral) return m_FuryIcon->SetColor(m_neutralColour);
    m_FuryIcon->SetColor(party == c_playerWinning ? m_playerColour : m_OpponentColour);
    m_fireImage->SetMaterial(party == c_playerWinning ? m_playerFireMaterial : m_OpponentFireMaterial);
}
