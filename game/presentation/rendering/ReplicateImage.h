#pragma once

#include <vector>

#include "engine/canvas/UIMesh.h"
#include "engine/scene/Component.h"

// Repeats the image on its object as a row of pips, of which the first few are lit: rounds left in a magazine.
class ReplicateImage final : public Component, public IMeshEffect {
public:
    static constexpr int kMaxCopies = 32;

    static void Describe(Fields<ReplicateImage>& f);

    Color unlitColor() const { return m_UnlitColor; }
    Vec2 offset() const { return m_vOffset; }
    int numCopies() const { return m_numCopies; }
    int litCount() const { return m_iLitCount; }
    bool centered() const { return m_centered; }
    void SetUnlitColor(Color color) { m_UnlitColor = color, Rebuild(); }
    void SetOffset(Vec2 step);  // each axis within 256 units
    void SetNumCopies(int count) { m_numCopies = Math::Clamp(count, 1, kMaxCopies), Rebuild(); }
    void SetLitCount(int count) { m_iLitCount = count, Rebuild(); }
    void SetCentered(bool on) { m_centered = on, Rebuild(); }

    void ModifyMesh(UIMesh& mesh) override;  // an image of many triangles is left as it is

    void OnEnabled() override { Rebuild(); }
    void OnDisabled() override { Rebuild(); }
    void OnFieldsWritten() override { Rebuild(); }

private:
    void Rebuild();
    bool ReplicateVertices();

    Color m_UnlitColor{1, 1, 1, 0.5f};
    Vec2 m_vOffset{64, 0};  // canvas units from copy to copy
    int m_numCopies = 2;
    int m_iLitCount = 1;
    bool m_centered = false;
    std::vector<UIVertex> m_verts;
};
