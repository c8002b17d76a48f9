#include "game/presentation/audio/ZRAudioBank.h"

#include "engine/audio/SoundClip.h"
#include "engine/data/Fields.h"

void ZRSoundEffect::Describe(Fields<ZRSoundEffect>& f) {
    FIELD(ID);
    FIELD(Tag);
    FIELD(Sounds);
    FIELD(VolumeMin);
    FIELD(VolumeMax);
    FIELD(PitchRandomness);
    FIELD(MinIntervalBetween);
    FIELD(MaxDistance);
    FIELD(SpatialBlend);
    FIELD(BypassEffects);
    FIELD(ActAsMusic);
    FIELD(BypassDoppler);
}

void ZRAudioBank::Describe(Fields<ZRAudioBank>& f) {
    f.Base<DataAsset>();
    FIELD(m_AudioBankName);
    FIELD(m_Sounds);
}
