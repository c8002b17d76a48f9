#pragma once

#include <vector>

#include "engine/canvas/Graphic.h"

// A line on the canvas, drawn as a strip of constant width. Its material, which only this line may have, is told how
// much of it to show.
class UIMapLineRenderer final : public Graphic {
public:
    static void Describe(Fields<UIMapLineRenderer>& f);

    const std::shared_ptr<Texture>& GetTexture() const { return m_Texture; }
    void SetTexture(std::shared_ptr<Texture> texture);
    const std::vector<Vec2>& GetPoints() const { return m_points; }  // in its own space, in canvas units
    void SetPoints(std::vector<Vec2> points);
    void SetRevealPercentage(float fraction);
    Vec2 GetPositionOnLine(float fraction) const;  // of its length

    void CalcNormals();
    const std::vector<Vec2>& Normals() const { return m_normals; }

    std::shared_ptr<Texture> MainTexture() const override { return m_Texture; }
    std::shared_ptr<Material> MaterialForDrawing() override;

    void OnFirstFrame() override;

protected:
    void BuildMesh(UIMesh& mesh) override;

private:
    void MarkAllDirty();

    std::shared_ptr<Texture> m_Texture;  // none: white
    float m_width = 4;                   // canvas units from the line to either edge
    float m_vScale = 0.01f;              // the texture's v for each canvas unit of length

    std::vector<Vec2> m_points;
    std::vector<Vec2> m_normals;
    float m_maxV = 0;  // at the line's end
    float m_revealPercentage = 0.5f;
};
