#pragma once

#include "foundation/singletons/singleton_behaviour.h"

namespace Engine {
class Text;
} // namespace Engine

namespace Nuvo {

/// Shows the frame rate, the memory in use and a message, in debug builds. The newest one replaces any other.
class DebugOverlayController : public SingletonBehaviour<DebugOverlayController> {
public:
    static constexpr double MEMORY_UPDATE_INTERVAL = 5;

    /// Switches its whole node.
    void SetOverlayEnabled(bool enabled);
    void SetConsoleMessage(std::string message);

    static void Describe(Fields<DebugOverlayController>& fields);

protected:
    void OnStart() override;

private:
    void OnUpdate() override;
    Routine UpdateMemoryUsage();

    /// Either may be null.
    Handle<Text> info;
    Handle<Text> console;

    float smoothFrameSeconds = 0;
    double megabytes = 0;
    Ref<RunningRoutine> memoryUsageCoroutine;
};

} // namespace Nuvo
