#pragma once

#include <cstdint>

// The generator behind everything that a seed must reproduce: patrols, items, rewards. Its exact sequence is part of
// what saved and server-given seeds mean. A state of 0 stays 0, so callers must not make seed 0.
class ZRRandom {
public:
    // `bDCSeed` mixes the seed first, so that neighbouring seeds, such as dates, part ways at once.
    explicit ZRRandom(uint32_t uSeed, bool bDCSeed = false);

    void Seed(uint32_t uSeed) { m_uCurrent = uSeed; }
    void MakeMoreRandom();
    // Another source that follows from this one's state, for a draw that must leave this sequence as it is.
    ZRRandom Branch() const {
        ZRRandom branch = *this;
        branch.MakeMoreRandom();
        return branch;
    }

    // Each advances exactly once, also when there is nothing to choose.
    uint32_t Next();
    int Range(int iMin, int iMax);        // without `iMax`
    float Range(float fMin, float fMax);  // with both ends

private:
    uint32_t m_uCurrent;
};
