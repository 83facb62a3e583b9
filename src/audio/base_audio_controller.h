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

/// Plays sounds by name, such as "stinger.reward.open"; the event map gives each name its path in
/// the sound engine. Nothing here throws: an unknown name, or a call during a pause, is a warning.
class BaseAudioController : public SingletonBehaviour<BaseAudioController> {
public:
    /// `PlayOneshot` on the controller, and nothing when there is none.
    static void Play(const std::string& name, const AudioParameters& initialParameters = {});

    /// A looping event is kept under its name for the calls below, and plays on if it is asked for again. One that may
    /// be silent needs its volume here: set later, that leaves a note to be heard.
    void PlayEvent(const std::string& name, bool looping, const AudioParameters& initialParameters = {},
                   float volume = 1);
    void PlayOneshot(const std::string& name, const AudioParameters& initialParameters = {}) {
        PlayEvent(name, false, initialParameters);
    }

    /// Lets a held sound go on to its tail. It stays kept only with `holdEvent`.
    void CueEvent(const std::string& name, bool holdEvent);
    /// Fades it out.
    void StopEvent(const std::string& name);
    void SetVolume(const std::string& eventName, float volume);
    void SetParameter(const std::string& name, const std::string& parameterName, float parameterValue);
    void StopAllEvents();

    void ChangeMasterVolume(float volume);

    std::optional<SoundEvent> GetEventDescription(const std::string& name);
    /// Neither started nor kept. Null when the name has no sound.
    Ref<BaseAudioEventInstance> CreateInstance(const std::string& name);

    virtual std::vector<std::string> GetBankNames() const { return {}; }
    /// True keeps both other maps from being loaded.
    virtual bool LoadTestingEventMap() { return false; }
    /// Replaces the map with the addressable one when that arrives.
    virtual void LoadEventMap();
    /// Replaces the map with the one that ships with the build.
    virtual void LoadFallbackEventMap();

protected:
    using EventMap = Dictionary<std::string, std::string>;

    virtual std::string StreamingAssetsEventMapName() const { return "audio_hook_list.json"; }
    virtual std::string AssetBundleEventMapName() const { return {}; }

    void OnCreate() override;
    void OnDestroy() override;
    void OnPauseChanged(bool paused) override { isAppActive = !paused; }
    void OnApplicationQuit() override { StopAllEvents(); }

    EventMap hooks;

private:
    /// Warns when it is not. `action` is a pattern that takes the name.
    bool IsActiveFor(std::string_view action, const std::string& name, std::string_view outcome = "Returning") const;
    const std::string* FindPath(const std::string& name) const;
    Ref<SoundInstance> FindKept(const std::string& name) const;
    Ref<SoundInstance> TryCreate(const std::string& name, const std::string& path) const;
    void Drop(const std::string& name);
    void OnEventMapLoaded(Ref<TextAsset> asset);

    static inline bool isAppActive = false;

    std::string logPrefix;
    bool muted = false;
    Dictionary<std::string, Ref<SoundInstance>> events;
};

} // namespace Nuvo
