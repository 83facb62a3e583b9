#include "engine/sound/sound_device.h"

#include "engine/sound/sound_clip.h"
#include "runtime/console.h"
#include "runtime/numeric.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <map>

namespace Engine {
namespace {

constexpr int channelCount = 32;

class MixerVoice final : public Voice {
public:
    MixerVoice(int channel, bool& isTaken) : channel(channel), isTaken(isTaken) { isTaken = true; }

    ~MixerVoice() override {
        Mix_HaltChannel(channel);
        isTaken = false;
    }

    void SetGain(float gain) override { Mix_Volume(channel, RoundToInt(Clamp01(gain) * MIX_MAX_VOLUME)); }

private:
    int channel;
    bool& isTaken;
};

class Mixer final : public SoundDevice {
public:
    Mixer() { Mix_AllocateChannels(channelCount); }

    ~Mixer() override {
        for (const auto& [file, chunk] : chunks)
            Mix_FreeChunk(chunk);
        Mix_CloseAudio();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }

    std::unique_ptr<Voice> Play(const SoundClip& clip, bool loop, float gain) override {
        // The mixer's own choice of channel could take one whose voice has not yet been let go.
        const auto free = std::ranges::find(takenChannels, false);
        Mix_Chunk* chunk = ChunkOf(clip);
        if (free == takenChannels.end() || !chunk)
            return nullptr;
        const int channel = static_cast<int>(free - takenChannels.begin());
        auto voice = std::make_unique<MixerVoice>(channel, *free);
        voice->SetGain(gain);
        Mix_PlayChannel(channel, chunk, loop ? -1 : 0);
        return voice;
    }

private:
    Mix_Chunk* ChunkOf(const SoundClip& clip) {
        const auto [entry, isNew] = chunks.try_emplace(clip.File());
        if (isNew)
            entry->second = Mix_LoadWAV(clip.File().c_str());
        if (isNew && !entry->second)
            Console::LogWarning(std::string("Cannot play a sound: ") + SDL_GetError(), &clip);
        return entry->second;
    }

    std::map<std::filesystem::path, Mix_Chunk*> chunks;
    std::array<bool, channelCount> takenChannels{};
};

} // namespace

std::unique_ptr<SoundDevice> SoundDevice::OpenSpeakers() {
    constexpr int samplesPerSecond = 44100;
    constexpr int stereo = 2;
    constexpr int bufferedSamples = 1024;
    const bool hasDriver = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
    if (hasDriver && Mix_OpenAudio(samplesPerSecond, MIX_DEFAULT_FORMAT, stereo, bufferedSamples) == 0)
        return std::make_unique<Mixer>();
    Console::Log(std::string("Running without sound: ") + SDL_GetError());
    if (hasDriver)
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return nullptr;
}

} // namespace Engine
