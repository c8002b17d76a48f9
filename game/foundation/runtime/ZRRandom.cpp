/*
 * A multiplicative generator whose whole state is one 32-bit number, so equal seeds and equal
 * calls give equal results. Changing any constant, or the number of steps a call takes, changes
 * what existing seeds produce.
 */
#include "game/foundation/runtime/ZRRandom.h"

ZRRandom::ZRRandom(uint32_t uSeed, bool bDCSeed) : m_uCurrent(uSeed) {
    if (!bDCSeed) return;
    // Splits the seed by decimal digits: 12345678 gives 5678, 12 and 34, each weighted
    // differently. The sum wraps at 32 bits.
    m_uCurrent = uSeed % 10000 + uSeed / 1000000 * 1020304 + uSeed / 10000 % 100 * 56789;
    MakeMoreRandom();
}

void ZRRandom::MakeMoreRandom() {
    constexpr int kPasses = 10;
    for (int pass = 0; pass < kPasses; ++pass) {
        for (uint32_t skips = (Next() >> 16) % 10 + 1; skips > 0; --skips) Next();
        const uint32_t reached = m_uCurrent;
        m_uCurrent = reached ^ Next();
    }
}

uint32_t ZRRandom::Next() {
    constexpr uint64_t kMultiplier = 279470273;
    constexpr uint64_t kModulus = 4294967291;  // the largest prime below 2^32
    // The product stays below 2^61, so 64 bits hold it without overflow.
    return m_uCurrent = static_cast<uint32_t>(m_uCurrent * kMultiplier % kModulus);
}

int ZRRandom::Range(int iMin, int iMax) {
    constexpr int kWidestSmallSpan = 256;  // these take the upper half of the state only
    const uint32_t state = Next();
    const int span = static_cast<int>(static_cast<uint32_t>(iMax) - static_cast<uint32_t>(iMin));
    if (span == 0) return iMin;
    const int64_t drawn = span > kWidestSmallSpan ? state : state >> 16;
    return static_cast<int>(iMin + drawn % span);
}

float ZRRandom::Range(float fMin, float fMax) {
    return fMin + (fMax - fMin) * static_cast<float>(Next() / 4294967295.0);
}
