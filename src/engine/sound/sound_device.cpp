#include "engine/sound/sound_device.h"

#include "engine/sound/sound_clip.h"
#include "engine/sound/vorbis_reader.h"
#include "runtime/console.h"
#include "runtime/numeric.h"

#include <SDL.h>

#include <algorithm>
#include <atomic>
#include <vector>

namespace Engine {
namespace {

/// A clip that is decoded while it plays. Only the thread of the mixer uses it, except for `wantedGain`.
struct Stream {
    Stream(const std::filesystem::path& file, bool loop, float gain)
        : reader(file), loop(loop), gain(gain), wantedGain(gain) {}

    bool IsSilent() const {
        constexpr float inaudible = 1e-4f;
        return wantedGain == 0 && gain < inaudible;
    }

    VorbisReader reader;
    bool loop;
    float gain;
    std::atomic<float> wantedGain;
};

class StreamVoice final : public Voice {
public:
    explicit StreamVoice(std::shared_ptr<Stream> stream) : stream(std::move(stream)) {}
    ~StreamVoice() override { stream->wantedGain = 0; }

    void SetGain(float gain) override { stream->wantedGain = Clamp01(gain); }

private:
    std::shared_ptr<Stream> stream;
};

class Mixer final : public SoundDevice {
public:
    Mixer() {
        if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0)
            return;
        SDL_AudioSpec format{};
        format.freq = VorbisReader::samplesPerSecond;
        format.format = AUDIO_F32SYS;
        format.channels = 2;
        format.samples = 1024;
        format.userdata = this;
        format.callback = [](void* mixer, Uint8* bytes, int size) {
            static_cast<Mixer*>(mixer)->Mix({reinterpret_cast<float*>(bytes), size / sizeof(float)});
        };
        device = SDL_OpenAudioDevice(nullptr, 0, &format, nullptr, 0);
        if (IsOpen())
            SDL_PauseAudioDevice(device, 0);
    }

    ~Mixer() override {
        SDL_CloseAudioDevice(device);
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }

    bool IsOpen() const { return device != 0; }

    std::unique_ptr<Voice> Play(const SoundClip& clip, bool loop, float gain) override {
        auto stream = std::make_shared<Stream>(clip.File(), loop, Clamp01(gain));
        SDL_LockAudioDevice(device);
        streams.push_back(stream);
        SDL_UnlockAudioDevice(device);
        return std::make_unique<StreamVoice>(std::move(stream));
    }

private:
    void Mix(std::span<float> mix) {
        std::ranges::fill(mix, 0.0f);
        samples.resize(mix.size());
        // Adds the samples of all streams that aren't silent, and removes those that have ended. A silent stream is
        // paused. When its voice has been destroyed, only this list refers to it, and it is removed.
        std::erase_if(streams, [&](const std::shared_ptr<Stream>& stream) {
            const bool isVoiceDestroyed = stream.use_count() == 1;
            return stream->IsSilent() ? isVoiceDestroyed : !AddSamples(*stream, mix);
        });
    }

    /// Adds the next samples of the stream to `mix`. Returns false when the stream has ended.
    bool AddSamples(Stream& stream, std::span<float> mix) {
        // With each sample, the volume changes by this fraction of the difference to `wantedGain`, because a sudden
        // change would click. This also fades out a piece of music when another one follows.
        constexpr float easing = 1 / (0.1f * 2 * VorbisReader::samplesPerSecond);
        const bool goesOn = stream.reader.Read(samples, stream.loop);
        const float wantedGain = stream.wantedGain;
        for (size_t i = 0; i < mix.size(); i++) {
            stream.gain += (wantedGain - stream.gain) * easing;
            mix[i] += stream.gain * samples[i];
        }
        return goesOn;
    }

    SDL_AudioDeviceID device = 0;
    std::vector<std::shared_ptr<Stream>> streams;
    std::vector<float> samples;
};

} // namespace

std::unique_ptr<SoundDevice> SoundDevice::OpenSpeakers() {
    auto mixer = std::make_unique<Mixer>();
    if (mixer->IsOpen())
        return mixer;
    Console::Log(std::string("Running without sound: ") + SDL_GetError());
    return nullptr;
}

} // namespace Engine
