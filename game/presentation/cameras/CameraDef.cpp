#include "game/presentation/cameras/CameraDef.h"

#include "engine/data/Fields.h"

void CameraConfigDefault::Describe(Fields<CameraConfigDefault>& f) {
    FIELD(Pivot);
    FIELD(CamDist);
    FIELD(CamPitch);
    FIELD(FOV);
    FIELD(PosBlendRate);
    FIELD(DirBlendRate);
    FIELD(LookAheadAsOrigin);
    FIELD(SplineLookAhead);
    FIELD(ActionTrackingWeight);
}

void CameraConfigDefault::Lerp(const CameraConfigDefault& c0, const CameraConfigDefault& c1, float fLerp) {
    using C = CameraConfigDefault;
    Pivot = Math::Lerp(c0.Pivot, c1.Pivot, fLerp);
    for (float C::*value : {&C::CamDist, &C::CamPitch, &C::FOV, &C::PosBlendRate, &C::DirBlendRate,
                            &C::LookAheadAsOrigin, &C::SplineLookAhead, &C::ActionTrackingWeight})
        this->*value = Math::Lerp(c0.*value, c1.*value, fLerp);
}

void CameraConfigOffsetFromPlayer::Describe(Fields<CameraConfigOffsetFromPlayer>& f) {
    FIELD(CamOffset);
    FIELD(LookAtOffset);
    FIELD(RollAmount);
    FIELD(FOV);
}

void CameraConfigOffsetFromPlayer::Lerp(const CameraConfigOffsetFromPlayer& c0, const CameraConfigOffsetFromPlayer& c1,
                                        float fLerp) {
    CamOffset = Math::Lerp(c0.CamOffset, c1.CamOffset, fLerp);
    LookAtOffset = Math::Lerp(c0.LookAtOffset, c1.LookAtOffset, fLerp);
    RollAmount = Math::Lerp(c0.RollAmount, c1.RollAmount, fLerp);
    FOV = Math::Lerp(c0.FOV, c1.FOV, fLerp);
}

void CameraDef::Describe(Fields<CameraDef>& f) { f.Base<DataAsset>(); }

void CameraDefDefault::Describe(Fields<CameraDefDefault>& f) {
    f.Base<CameraDef>();
    FIELD(Config);
}

void CameraDefOffsetFromPlayer::Describe(Fields<CameraDefOffsetFromPlayer>& f) {
    f.Base<CameraDef>();
    FIELD(Config);
}
