/*
 * Turns the name of an event into a playing sound: `PlayEvent` checks that the application is
 * active, looks up the path in `eventPaths`, and creates, sets up and starts an instance. Only
 * looping sounds are kept in `loopingInstances`, where `CueEvent`, `StopEvent`, `SetVolume` and
 * `SetParameter` reach them through `FindLooping`. `OnCreate` must run before the first sound,
 * because it loads an event map and sets `isAppActive`. Later, `LoadEventMap` can replace the map.
 */
#include "audio/base_audio_controller.h"

#include "audio/sound_engine_event_instance.h"
#include "audio/sound_engine_proxy.h"
#include "engine/assets/text_asset.h"
#include "foundation/logging/logging.h"
#include "net/streaming_assets_utility.h"
#include "ui/assets/asset_manager.h"

namespace Nuvo {

void BaseAudioController::Play(const std::string& name, const AudioParameters& initialParameters) {
    if (BaseAudioController* controller = TryInstance())
        controller->PlayOneshot(name, initialParameters);
}

// For one name, a first call with `looping` starts a loop, and a second one returns early and
// ignores its parameters and volume. A call without `looping` then cuts the loop off and plays the
// sound once.
void BaseAudioController::PlayEvent(const std::string& name, bool looping, const AudioParameters& initialParameters,
                                    float volume) {
    if (!CheckActiveFor("play event with name \"{0}\"", name))
        return;
    const std::string* path = FindPath(name);
    // An empty path makes a name silent without a warning, whereas `FindPath` warns about an
    // unknown name.
    if (!path || path->empty())
        return;
    if (const Ref<SoundInstance> loopingInstance = FindLooping(name)) {
        if (looping)
            return;
        loopingInstance->Stop(SoundStop::Immediate);
        ReleaseLooping(name);
    }

    const Ref<SoundInstance> instance = TryCreateInstance(name, *path);
    if (!instance)
        return;
    // Parameters and volume are set before `Start`, so that they already apply to the beginning of
    // the sound.
    for (const auto& [parameterName, value] : initialParameters)
        instance->SetParameter(parameterName, value);
    instance->SetVolume(volume);
    instance->Start();
    // The sound engine itself keeps the other sounds while they play.
    if (looping)
        loopingInstances.Set(name, instance);
}

void BaseAudioController::CueEvent(const std::string& name, bool keepInstance) {
    if (!CheckActiveFor("cue event with name \"{0}\"", name))
        return;
    const Ref<SoundInstance> loopingInstance = FindLooping(name);
    // The message below calls a looping event "existing".
    if (!loopingInstance)
        return Logging::LogWarning("{0}: Cannot cue existing event \"{1}\"", logPrefix, name);
    // `Cue` lets a sound with `sustain` play its last part. Nobody would hear this part of a muted sound.
    if (!muted)
        loopingInstance->Cue();
    if (!keepInstance)
        ReleaseLooping(name);
}

void BaseAudioController::StopEvent(const std::string& name) {
    if (!CheckActiveFor("stop event with name \"{0}\"", name))
        return;
    const Ref<SoundInstance> loopingInstance = FindLooping(name);
    // The message below calls a looping event "existing".
    if (!loopingInstance)
        return Logging::LogWarning("{0}: Cannot stop existing event \"{1}\"", logPrefix, name);
    loopingInstance->Stop(SoundStop::FadeOut);
    ReleaseLooping(name);
}

void BaseAudioController::SetVolume(const std::string& eventName, float volume) {
    if (!CheckActiveFor("set event volume with name \"{0}\"", eventName))
        return;
    if (const Ref<SoundInstance> loopingInstance = FindLooping(eventName))
        loopingInstance->SetVolume(volume);
    else
        Logging::LogWarning("{0}: Cannot set volume for event \"{1}\" to {2}", logPrefix, eventName, volume);
}

void BaseAudioController::SetParameter(const std::string& name, const std::string& parameterName,
                                       float parameterValue) {
    if (!CheckActiveFor("set parameter on event with name \"{0}\"", name))
        return;
    if (const Ref<SoundInstance> loopingInstance = FindLooping(name))
        return loopingInstance->SetParameter(parameterName, parameterValue);
    Logging::LogWarning("{0}: Cannot set parameter for event \"{1}\" parameter \"{2}\" value \"{3}\"", logPrefix, name,
                        parameterName, parameterValue);
}

// Unlike `StopEvent`, this doesn't call `CheckActiveFor`, because it must also work when the
// application is paused or quits.
void BaseAudioController::StopAllEvents() {
    // The instances stay in the dictionary, but `FindLooping` ignores them once they are released.
    for (const auto& [name, instance] : loopingInstances) {
        if (instance->IsValid()) {
            instance->Stop(SoundStop::Immediate);
            instance->Release();
        }
    }
}

void BaseAudioController::ChangeMasterVolume(float volume) {
    if (!CheckActiveFor("change master volume", /*name=*/{}))
        return;
    try {
        SoundEngineProxy::GetBus(SoundBank::masterBus).SetVolume(volume);
        // This comes after `SetVolume`, so if an exception is thrown, `muted` still matches the
        // last volume that was applied. A volume of 0 mutes, but 0.01 does not.
        muted = volume <= 0;
    } catch (const std::exception& error) {
        Logging::LogException(error, "{0}: Could not get master bus", logPrefix);
    }
}

std::optional<SoundEvent> BaseAudioController::GetEventDescription(const std::string& name) {
    if (!CheckActiveFor("get event description with name \"{0}\"", name, /*outcome=*/"Returning null"))
        return std::nullopt;
    const std::string path = eventPaths.Get(name);
    try {
        // `IsInitialized` is asked first, because `GetEventDescription` would throw if the engine
        // cannot start, and the handler below would log that failure again.
        if (!path.empty() && SoundEngineProxy::IsInitialized())
            return SoundEngineProxy::GetEventDescription(path);
    } catch (const std::exception& error) {
        Logging::LogException(error, "{0}: Could not get event description \"{1}\" at {2}", logPrefix, name, path);
    }
    return std::nullopt;
}

// The result is not entered in `loopingInstances`, so `StopAllEvents` doesn't reach it, and the
// caller has to stop and release it. An unknown name gives null without a warning.
Ref<BaseAudioEventInstance> BaseAudioController::CreateInstance(const std::string& name) {
    if (!CheckActiveFor("create event instance with name \"{0}\"", name, /*outcome=*/"Returning null") ||
        !eventPaths.Contains(name))
        return nullptr;
    const Ref<SoundInstance> instance = TryCreateInstance(name, eventPaths.At(name));
    return instance ? New<SoundEngineEventInstance>(name, instance) : nullptr;
}

void BaseAudioController::LoadEventMap() {
    if (!LoadTestingEventMap())
        AssetManager::LoadAsset<TextAsset>(AssetBundleEventMapName(), {this, &BaseAudioController::OnEventMapLoaded});
}

// Only a missing asset leads to the fallback map. If the JSON is invalid, the exception comes
// before the assignment, so the map that was loaded earlier stays in use.
void BaseAudioController::OnEventMapLoaded(Ref<TextAsset> asset) {
    if (!asset)
        return LoadFallbackEventMap();
    const std::string json = asset->Content();
    // The text has been copied, so the asset can be released before parsing, which also covers the
    // case that parsing fails.
    AssetManager::Release(asset);
    try {
        eventPaths = FromJson<std::optional<EventMap>>(json).value_or(EventMap());
        Logging::Log("{0}: Loaded audio event map from asset bundle with {1} events", logPrefix, eventPaths.Count());
    } catch (const DataError& error) {
        Logging::LogException(error, "Error deserializing {0}", AssetBundleEventMapName());
    }
}

void BaseAudioController::LoadFallbackEventMap() {
    const std::string fileName = StreamingAssetsEventMapName();
    try {
        const auto map = StreamingAssetsUtility::GetJsonStreamingAsset<std::optional<EventMap>>(fileName);
        // If the file holds no map, `eventPaths` becomes empty and the error at the end is logged.
        // An exception skips this line, so the old map stays.
        eventPaths = map.value_or(EventMap());
        if (map)
            return Logging::Log("{0}: Loaded audio event map from streaming assets with {1} events", logPrefix,
                                eventPaths.Count());
    } catch (const IoError& error) {
        Logging::LogException(error, "Error loading {0} from streaming assets", fileName);
    } catch (const DataError& error) {
        Logging::LogException(error, "Error deserializing {0} from streaming assets", fileName);
    }
    Logging::LogError("{0}: No audio event map was able to be loaded", logPrefix);
}

void BaseAudioController::OnCreate() {
    // A second controller stops here. It loads no map and doesn't replace the instance that other
    // code already uses.
    if (HasInstance() && TryInstance() != this)
        return;
    logPrefix = Logging::GetLogPrefix(this);
    // The fallback map is used until `LoadEventMap` replaces it.
    if (!LoadTestingEventMap())
        LoadFallbackEventMap();
    SetInstance(this);
    isAppActive = true;
}

void BaseAudioController::OnDestroy() {
    StopAllEvents();
    SingletonBehaviour::OnDestroy();
}

// For the action `stop event with name "{0}"` and the name `home.loop`, the warning reads:
// Attempting to stop event with name "home.loop" while app is not active. The text in `outcome`
// follows.
bool BaseAudioController::CheckActiveFor(std::string_view action, const std::string& name,
                                         std::string_view outcome) const {
    if (!isAppActive)
        Logging::LogWarning("{0}: Attempting to {1} while app is not active.  {2}.", logPrefix, Format(action, name),
                            outcome);
    return isAppActive;
}

// The returned pointer leads into `eventPaths`, so use it before the map is changed or replaced.
const std::string* BaseAudioController::FindPath(const std::string& name) const {
    const std::string* path = eventPaths.Find(name);
    if (eventPaths.IsEmpty())
        Logging::LogWarning("{0}: No events hooks have been loaded!", logPrefix);
    else if (!path)
        Logging::LogWarning("{0}: Event with name \"{1}\" is not present in the list", logPrefix, name);
    return path;
}

// An entry alone doesn't mean that the sound is usable, because `StopAllEvents` releases instances
// without removing them. Treating these as missing lets `PlayEvent` start the same name again and
// overwrite the entry.
Ref<SoundInstance> BaseAudioController::FindLooping(const std::string& name) const {
    const Ref<SoundInstance> loopingInstance = loopingInstances.Get(name);
    return loopingInstance && loopingInstance->IsValid() ? loopingInstance : nullptr;
}

// The specific handlers must stay above the one for `std::exception`, because C++ runs the first
// handler that matches.
Ref<SoundInstance> BaseAudioController::TryCreateInstance(const std::string& name, const std::string& path) const {
    try {
        return SoundEngineProxy::CreateInstance(path);
    } catch (const SoundEngineNotInitialized&) {
        // Logs nothing, because `SoundEngineProxy` has already logged why the engine did not start.
    } catch (const KeyNotFoundError&) {
        // The event map has this name, but there is no such sound yet. This is expected, so nothing is logged.
    } catch (const std::exception& error) {
        Logging::LogException(error, "{0}: Could not create event instance of \"{1}\" at {2}", logPrefix, name, path);
    }
    return nullptr;
}

// Call this only after `FindLooping` has returned an instance for the name, because `At` needs an
// existing entry.
void BaseAudioController::ReleaseLooping(const std::string& name) {
    loopingInstances.At(name)->Release();
    loopingInstances.Remove(name);
}

} // namespace Nuvo
