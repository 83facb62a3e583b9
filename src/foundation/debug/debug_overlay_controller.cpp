/*
 * Keeps one label up to date with the frame rate and memory use, and shows messages in another.
 * Each update refreshes the frame rate from a smoothed frame time. A routine samples the memory at
 * a slower pace and leaves the result in a field that the update reads. On start, the overlay
 * takes the place of an earlier instance and then enables or disables itself depending on the
 * build.
 */
#include "foundation/debug/debug_overlay_controller.h"

#include "engine/frame/frame_time.h"
#include "engine/text/text.h"
#include "platform/build_info.h"
#include "platform/device/device.h"
#include "runtime/fields.h"
#include "runtime/format.h"
#include "runtime/numeric.h"

namespace Nuvo {
namespace {

constexpr const char* debugTextFormat = "{0:0.0} fps {1:0.0} MB total mem";
constexpr float weightOfLatestFrame = 0.2f;

} // namespace

void DebugOverlayController::SetOverlayEnabled(bool enabled) {
    // Stopping the old routine first keeps repeated enabling from leaving two sampling loops
    // running.
    StopRoutine(std::exchange(memoryUsageCoroutine, nullptr));
    Node().SetActive(enabled);
    if (!enabled)
        return;
    memoryUsageCoroutine = StartRoutine(UpdateMemoryUsage());
    SetConsoleMessage("Console enabled.");
}

void DebugOverlayController::SetConsoleMessage(std::string message) {
    if (console)
        console->SetText(std::move(message));
}

void DebugOverlayController::OnStart() {
    if (HasInstance() && TryInstance() != this)
        ClearInstanceInternal();
    SetInstance(this);
    Node().SetAsLastSibling();
    SetOverlayEnabled(IsDebugBuild());
}

void DebugOverlayController::OnUpdate() {
    // This is a moving average. The first frame counts fully, because there is no average yet.
    const bool isFirstFrame = smoothFrameSeconds <= 0;
    // With an average of 0.020 s, a frame of 0.030 s gives 0.020 + 0.2 * 0.010 = 0.022 s, shown as
    // 45.5 fps.
    smoothFrameSeconds = Lerp(smoothFrameSeconds, Time::UnscaledDeltaTime(), isFirstFrame ? 1 : weightOfLatestFrame);
    if (info && smoothFrameSeconds > 0)
        info->SetText(Format(debugTextFormat, 1 / smoothFrameSeconds, megabytes));
}

Routine DebugOverlayController::UpdateMemoryUsage() {
    while (true) {
        co_await EndOfFrame();
        const MemoryUse use = Device::Current().ProcessMemory();
        megabytes = use.runtime / 1024 + use.native / 1024 + use.other / 1024;
        co_await Seconds(MEMORY_UPDATE_INTERVAL);
    }
}

void DebugOverlayController::Describe(Fields<DebugOverlayController>& fields) {
    fields.Add("info", &DebugOverlayController::info).Add("console", &DebugOverlayController::console);
}

} // namespace Nuvo
