/*
 * Stands between the audio controller and the static `SoundEngine`, which it starts on first use.
 * `CheckInitialized` runs first in the functions that need the engine, and turns a failed start
 * into `SoundEngineNotInitialized`. The failure is remembered in `isInitializationFailed`, so that
 * it is logged once and not again for each sound, until resuming or shutdown clears it.
 */
#include "audio/sound_engine_proxy.h"

#include "app/metrics/shared_metrics_manager.h"
#include "engine/frame/frame_loop.h"
#include "engine/sound/sound_engine.h"
#include "foundation/logging/logging.h"

namespace Nuvo {

void SoundBus::SetVolume(float volume) const {
    SoundEngine::SetBusVolume(path, volume);
}

// Also initializes the sound engine if necessary. After a failure, this only tries again once `ForgetFailure` was
// called.
bool SoundEngineProxy::IsInitialized() {
    if (isInitializationFailed)
        return false;
    // The metrics distinguish invalid sound data from all other errors.
    try {
        SoundEngine::Initialize();
    } catch (const DataError& error) {
        OnInitializationFailed(error, /*errorKey=*/"SoundProxyInitialization");
    } catch (const std::exception& error) {
        OnInitializationFailed(error, /*errorKey=*/"SoundProxyInitializationOther");
    }
    return !isInitializationFailed;
}

void SoundEngineProxy::OnInitializationFailed(const std::exception& error, const std::string& errorKey) {
    Logging::LogException(error, "The sound engine could not be initialized: {0}", error.what());
    isInitializationFailed = true;
    // The flag is static and would outlive the proxy, so shutdown has to clear it as well.
    FrameLoop::OnShutdown().Add(&ForgetFailure);
    SharedMetricsManager::LogError(errorKey, {{"exception", error.what()}});
}

void SoundEngineProxy::CheckInitialized() {
    if (!IsInitialized())
        throw SoundEngineNotInitialized();
}

SoundEvent SoundEngineProxy::GetEventDescription(std::string_view path) {
    CheckInitialized();
    return SoundEngine::GetEvent(path);
}

Ref<SoundInstance> SoundEngineProxy::CreateInstance(std::string_view path) {
    CheckInitialized();
    return SoundEngine::CreateInstance(path);
}

// The path is only stored here. The engine first sees it when `SoundBus::SetVolume` is called.
SoundBus SoundEngineProxy::GetBus(std::string path) {
    CheckInitialized();
    return {std::move(path)};
}

void SoundEngineProxy::SetListenerLocation(const SceneNode& node) {
    CheckInitialized();
    SoundEngine::SetListenerPlacement(node.LocalToWorld());
}

void SoundEngineProxy::OnCreate() {
    // If a later scene contains another proxy, that one is destroyed, because the first one
    // survives scene loads.
    if (HasInstance() && TryInstance() != this)
        return Destroy();
    SetInstance(this);
    Node().SurviveSceneLoads();
}

// This only permits another attempt. The engine is started by the next call that needs it.
void SoundEngineProxy::OnPauseChanged(bool paused) {
    if (!paused)
        ForgetFailure();
}

void SoundEngineInit::OnCreate() {
    Logging::Log("SoundEngineInit: starting");
    // Despite its name, this function can start the engine.
    SoundEngineProxy::IsInitialized();
    Logging::Log("SoundEngineInit: finished");
}

} // namespace Nuvo
