#pragma once

#include <functional>

#include "engine/core/Log.h"
#include "engine/scene/Component.h"

// Forwards every entry of the engine's log to the handlers that have asked for it, for the rest of the run.
class ZROnScreenExceptions final : public Component {
public:
    using LogCallback = std::function<void(const Log::Entry&)>;

    static void Describe(Fields<ZROnScreenExceptions>& f);
    static ZROnScreenExceptions* GetInstance() { return s_instance; }

    static void RegisterAdditionalLogCallback(LogCallback handler);
    static void HandleLog(const Log::Entry& entry);  // what a handler logs is not handed round again

    void OnCreated() override { s_instance = this; }

private:
    static inline Ref<ZROnScreenExceptions> s_instance;
};
