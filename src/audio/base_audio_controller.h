#pragma once

#include "engine/sound/sound_bank.h"
#include "foundation/singletons/singleton_behaviour.h"
#include "runtime/dictionary.h"

namespace Engine {
class SoundInstance;
class TextAsset;
} // namespace Engine

namespace Nuvo {

class BaseAudioEventInstance;

using AudioParameters = Dictionary<std::string, float>;

/// Plays sound events by name, such as "stinger.reward.open". The event map contains the path in the sound engine for
/// each name. Functions that take a name do nothing if the name is unknown or the application is paused.
class BaseAudioController : public SingletonBehaviour<BaseAudioController> {
public:
    /// Calls `PlayOneshot`. Does nothing if there is no controller.
    static void Play(const std::string& name, const AudioParameters& initialParameters = {});

    /// Plays an event. If `looping` is true, the functions below can change or stop the event by its name, and playing
    /// it again with `looping` has no effect. If `looping` is false, this first stops an event that was started with
    /// `looping` under the same name.
    ///
    /// To let an event begin silently, pass 0 as `volume`. Calling `SetVolume` afterwards would be too late, because
    /// the beginning could already be heard.
    void PlayEvent(const std::string& name, bool looping, const AudioParameters& initialParameters = {},
                   float volume = 1);
    void PlayOneshot(const std::string& name, const AudioParameters& initialParameters = {}) {
        PlayEvent(name, /*looping=*/false, initialParameters);
    }

    /// Lets an event with `SoundEvent::sustain` play its last part after the first one, unless `ChangeMasterVolume` has
    /// set the volume to 0. The event must have been started with `looping`. If `keepInstance` is false, it can't be
    /// changed or stopped by its name afterwards.
    void CueEvent(const std::string& name, bool keepInstance);
    /// Fades out an event that was started with `looping`.
    void StopEvent(const std::string& name);
    void SetVolume(const std::string& eventName, float volume);
    void SetParameter(const std::string& name, const std::string& parameterName, float parameterValue);
    void StopAllEvents();

    void ChangeMasterVolume(float volume);

    std::optional<SoundEvent> GetEventDescription(const std::string& name);
    /// Creates one playback of an event. The caller controls it through the returned object, and not by the name of the
    /// event. Returns null if the event can't be played, for example because the application is paused.
    Ref<BaseAudioEventInstance> CreateInstance(const std::string& name);

    virtual std::vector<std::string> GetBankNames() const { return {}; }
    /// Tests can override this to load an event map of their own, which maps the names of events to sounds. If this
    /// returns true, no other event map is loaded.
    virtual bool LoadTestingEventMap() { return false; }
    /// Loads the event map, which maps the names of events to sounds, from the asset `AssetBundleEventMapName`. It
    /// replaces the previous event map. If the asset cannot be loaded, calls `LoadFallbackEventMap`.
    virtual void LoadEventMap();
    /// Loads the event map, which maps the names of events to sounds, from the file `StreamingAssetsEventMapName`. It
    /// replaces the previous event map.
    virtual void LoadFallbackEventMap();

protected:
    using EventMap = Dictionary<std::string, std::string>;

    virtual std::string StreamingAssetsEventMapName() const { return "audio_hook_list.json"; }
    virtual std::string AssetBundleEventMapName() const { return {}; }

    void OnCreate() override;
    void OnDestroy() override;
    void OnPauseChanged(bool paused) override { isAppActive = !paused; }
    void OnApplicationQuit() override { StopAllEvents(); }

    /// Maps the names of events to their paths in the sound engine.
    EventMap eventPaths;

private:
    /// Returns whether the application is active, and logs a warning if it is not. `action` is what the caller wants to
    /// do, such as "stop event {0}". `name` replaces the placeholder.
    bool CheckActiveFor(std::string_view action, const std::string& name, std::string_view outcome = "Returning") const;
    const std::string* FindPath(const std::string& name) const;
    Ref<SoundInstance> FindLooping(const std::string& name) const;
    Ref<SoundInstance> TryCreateInstance(const std::string& name, const std::string& path) const;
    void ReleaseLooping(const std::string& name);
    void OnEventMapLoaded(Ref<TextAsset> asset);

    static inline bool isAppActive = false;

    std::string logPrefix;
    bool muted = false;
    /// Maps the names of events to sounds that were started with `looping`.
    Dictionary<std::string, Ref<SoundInstance>> loopingInstances;
};

} // namespace Nuvo
