#include "game/services/simulated/StarRow.h"

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"

void StarRow::Describe(Fields<StarRow>& f) {
    f.Base<Component>();
    FIELD(m_stars).Required();
    OPERATION(Choose);
}

void StarRow::Choose(int stars) {
    constexpr Color kLit{1, 0.7f, 0.28f, 1}, kUnlit{0.3f, 0.32f, 0.36f, 1};
    for (size_t i = 0; i < m_stars.size(); ++i) m_stars[i]->SetColor(static_cast<int>(i) < stars ? kLit : kUnlit);
}
