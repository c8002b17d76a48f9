#pragma once

// How hard the device is pushed. A change acts from the next picture on.
struct Quality {
    static Quality& Current();

    // Takes the shadow map's size and the samples of a level, from 0 (low) to 4 (ultra).
    void SetLevel(int newLevel);

    int level = 4;
    int drawingWidth = 0;  // pixels that are drawn and then stretched over the window; 0: the window's own
    int drawingHeight = 0;
    bool shadows = true;
    float shadowDistance = 120;  // metres
    int shadowMapSize = 2048;
    int shaderDetail = 250;  // SHADER_DETAIL in shaders
    int textureLimit = 0;    // how many of their largest mip levels textures go without
    int samples = 4;         // for smooth edges; a software driver that has to fill a window goes without
    int frameCap = 60;       // frames per second; 0 for none
    bool verticalSync = true;
};
