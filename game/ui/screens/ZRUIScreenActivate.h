#pragma once

#include "engine/core/EnumNames.h"

// How a switch of screens looks.
enum class ZRUIScreenActivate {
    Normal,                // one fades out, then the other fades in
    SkipFadeIn,            // the new one is there at once
    SkipFadeOut,           // the old one is gone at once
    ExitUI,                // the current one fades out and none follows
    ExitUIWithoutFadeOut,  // it is gone at once and none follows
    ActivateModalDialog,   // these two are like Normal
    CloseModalDialog,
};
ENUM_NAMES(ZRUIScreenActivate, Normal, SkipFadeIn, SkipFadeOut, ExitUI, ExitUIWithoutFadeOut, ActivateModalDialog,
           CloseModalDialog);
