#pragma once

#include "engine/core/PerRun.h"

class ZRIStringTokenReplacer;

// A panel whose pictures and texts are filled from data. So far it only knows who replaces the tokens in those texts.
class ZRUICustomLayout {
public:
    static const ZRIStringTokenReplacer*& StringReplacer() { return PerRun<const ZRIStringTokenReplacer*>(); }
};
