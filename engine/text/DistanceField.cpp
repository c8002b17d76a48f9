/*
 * Turns a shape's coverage into bytes that tell the distance from its edge. Two grids are seeded
 * from the coverage, one with squared distances to the inside and one with those to the outside.
 * Both are spread over columns and then rows. The difference of their roots is the signed
 * distance, which is averaged over the block of fine pixels under each field pixel and scaled
 * around 128.
 */
#include "engine/text/DistanceField.h"

#include <algorithm>
#include <cmath>

namespace {

// Stands for "no distance known yet": such values raise no parabola. With either sign it also
// serves as the end of the range in m_starts.
constexpr float kFarSquared = 1e12f;

// Felzenszwalb and Huttenlocher's exact transform: each value becomes the lowest of the parabolas that stand on all.
class SquaredDistances {
public:
    // Rows and columns share the buffers, so these fit the longer side. m_starts needs one more
    // place for the closing bound.
    SquaredDistances(int width, int height)
        : m_width(width),
          m_height(height),
          m_line(std::max(width, height)),
          m_roots(m_line.size()),
          m_starts(m_line.size() + 1) {}

    void Spread(std::vector<float>& grid) {
        for (int x = 0; x < m_width; ++x) SpreadAlong(&grid[x], m_height, m_width);
        for (int y = 0; y < m_height; ++y) SpreadAlong(&grid[y * m_width], m_width, 1);
    }

private:
    // The first loop keeps the parabolas that are lowest somewhere, with the place where each
    // begins to be; the second reads them off. With zeros at 0 and 4 the second parabola starts at
    // (16 - 0) / 8 = 2, so places 0 to 2 measure from 0 and place 3 from 4.
    void SpreadAlong(float* values, int count, int stride) {
        int parabolas = 0;
        for (int at = 0; at < count; ++at) {
            // A copy, because the second loop overwrites values while it still needs the old ones.
            m_line[at] = values[at * stride];
            if (m_line[at] >= kFarSquared) continue;
            float start = -kFarSquared;
            for (; parabolas > 0; --parabolas) {
                const int root = m_roots[parabolas - 1];
                start = (m_line[at] - m_line[root] + static_cast<float>(at * at - root * root)) / (2.f * (at - root));
                if (start > m_starts[parabolas - 1]) break;
            }
            m_roots[parabolas] = at;
            m_starts[parabolas++] = start;
        }
        // A column without any seed stays far, and the pass over the rows then fills it from its
        // neighbours.
        if (parabolas == 0) return;
        m_starts[parabolas] = kFarSquared;
        for (int at = 0, lowest = 0; at < count; ++at) {
            while (m_starts[lowest + 1] < at) ++lowest;
            const int root = m_roots[lowest];
            values[at * stride] = m_line[root] + static_cast<float>((at - root) * (at - root));
        }
    }

    int m_width, m_height;
    std::vector<float> m_line;
    std::vector<int> m_roots;
    std::vector<float> m_starts;
};

}  // namespace

std::vector<uint8_t> MakeDistanceField(std::span<const uint8_t> coverage, DistanceFieldShape shape) {
    if (coverage.empty()) return {};
    const int fine = shape.oversampling, fineWidth = shape.width * fine;

    // A partly covered pixel lies on the edge, and its coverage says how far to which side.
    std::vector<float> toInside(coverage.size()), toOutside(coverage.size());
    for (size_t i = 0; i < coverage.size(); ++i) {
        const float beyondEdge = 0.5f - coverage[i] / 255.f;
        toInside[i] = coverage[i] == 0 ? kFarSquared : beyondEdge > 0 ? beyondEdge * beyondEdge : 0;
        toOutside[i] = coverage[i] == 255 ? kFarSquared : beyondEdge < 0 ? beyondEdge * beyondEdge : 0;
    }
    SquaredDistances distances(fineWidth, shape.height * fine);
    distances.Spread(toInside);
    distances.Spread(toOutside);

    std::vector<float> sums(shape.width * shape.height);
    for (int i = 0; i < std::ssize(coverage); ++i)
        sums[i / fineWidth / fine * shape.width + i % fineWidth / fine] +=
            std::sqrt(toOutside[i]) - std::sqrt(toInside[i]);

    // Two factors of fine average the block's samples, the third turns fine pixels into field
    // pixels. With fine 2 and spread 8, a pixel 4 inside sums to 4 * 8 = 32 and reads 128 + 63.75,
    // cut to 191.
    const float levelsPerSum = 127.5f / static_cast<float>(fine * fine * fine * shape.spread);
    std::vector<uint8_t> field(sums.size());
    for (size_t i = 0; i < sums.size(); ++i)
        field[i] = static_cast<uint8_t>(std::clamp(128 + sums[i] * levelsPerSum, 0.f, 255.f));
    return field;
}
