#pragma once

#include "engine/core/Service.h"

// The analytics service's queue of events, while a subclass is kept alive.
class ZRServicesEngine : public Service<ZRServicesEngine> {
public:
    virtual ~ZRServicesEngine() = default;

    static bool IsAvailable() { return Exists(); }
    static void UploadNow() {
        if (Exists()) Instance().Upload();
    }

private:
    virtual void Upload() = 0;
};
