/*
 * Holds the claimed platform in one atomic variable, so that threads can read it during a change.
 */
#include "platform/runtime_platform.h"

#include <atomic>

namespace Engine {
namespace {

std::atomic<RuntimePlatform> current = RuntimePlatform::Android;

} // namespace

RuntimePlatform CurrentPlatform() {
    return current;
}

void SetCurrentPlatform(RuntimePlatform platform) {
    current = platform;
}

} // namespace Engine
