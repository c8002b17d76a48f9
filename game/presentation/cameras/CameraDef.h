#pragma once

#include "engine/assets/Asset.h"
#include "engine/math/Math.h"

// How the default camera frames the walker. Lengths are metres, angles degrees.
struct CameraConfigDefault {
    static void Describe(Fields<CameraConfigDefault>& f);
    void CopyFrom(const CameraConfigDefault& src) { *this = src; }
    void Lerp(const CameraConfigDefault& c0, const CameraConfigDefault& c1, float fLerp);

    Vec3 Pivot{0, 10, 0};  // of the framing origin, in a frame that faces the look-towards point
    float CamDist = 4;     // from that origin
    float CamPitch = 20;   // above it
    float FOV = 55;
    float PosBlendRate = 6;  // share of the way caught up, per second
    float DirBlendRate = 1.5f;
    float LookAheadAsOrigin = 0;  // 0 frames the walker, 1 the look-towards point
    float SplineLookAhead = 20;   // this and the next are blended, but the camera does not read them
    float ActionTrackingWeight = 1;
};

// Where the offset camera sits and looks, in the walker's facing frame.
struct CameraConfigOffsetFromPlayer {
    static void Describe(Fields<CameraConfigOffsetFromPlayer>& f);
    void CopyFrom(const CameraConfigOffsetFromPlayer& src) { *this = src; }
    void Lerp(const CameraConfigOffsetFromPlayer& c0, const CameraConfigOffsetFromPlayer& c1, float fLerp);

    Vec3 CamOffset{0, 10, 0};
    Vec3 LookAtOffset{0, 0, 10};
    float RollAmount = 0;
    float FOV = 55;
};

// A framing that levels can switch to.
class CameraDef : public DataAsset {
public:
    static void Describe(Fields<CameraDef>& f);
};

class CameraDefDefault final : public CameraDef {
public:
    static void Describe(Fields<CameraDefDefault>& f);

    CameraConfigDefault Config;
};

class CameraDefOffsetFromPlayer final : public CameraDef {
public:
    static void Describe(Fields<CameraDefOffsetFromPlayer>& f);

    CameraConfigOffsetFromPlayer Config;
};
