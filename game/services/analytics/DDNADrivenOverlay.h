#pragma once

#include "engine/scene/Component.h"
#include "game/online/facade/NakamaSalesManager.h"

// A mark on the knight's photos that is only there while its event runs.
class DDNADrivenOverlay final : public Component {
public:
    static void Describe(Fields<DDNADrivenOverlay>& f);

    bool IsOverlayAllowed() const { return NakamaSalesManager::IsServerTimedEventActive(TimedEvent); }
    void ActivateIfNecessary();

private:
    NakamaSalesManager::TimedEventTypes TimedEvent = NakamaSalesManager::TimedEventTypes::XJPhotoComp;
};
