#pragma once

#include "foundation/singletons/singleton_behaviour.h"

namespace Engine {
class Text;
} // namespace Engine

namespace Nuvo {

/// Shows the frame rate, the used memory and a message. By default, this only happens in debug builds. If a second
/// overlay is created, it replaces the first.
class DebugOverlayController : public SingletonBehaviour<DebugOverlayController> {
public:
    static constexpr double MEMORY_UPDATE_INTERVAL = 5;

    /// Shows or hides the overlay by activating or deactivating its node.
    void SetOverlayEnabled(bool enabled);
    void SetConsoleMessage(std::string message);

    static void Describe(Fields<DebugOverlayController>& fields);

protected:
    void OnStart() override;

private:
    void OnUpdate() override;
    Routine UpdateMemoryUsage();

    /// This and the next label may be null. The overlay then doesn't show their texts.
    Handle<Text> info;
    Handle<Text> console;

    float smoothFrameSeconds = 0;
    double megabytes = 0;
    Ref<RunningRoutine> memoryUsageCoroutine;
};

} // namespace Nuvo
