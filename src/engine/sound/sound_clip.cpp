#include "engine/sound/sound_clip.h"

#include <SDL_audio.h>

namespace Engine {

Ref<SoundClip> SoundClip::Load(const std::filesystem::path& file) {
    SDL_AudioSpec format{};
    Uint8* samples = nullptr;
    Uint32 byteCount = 0;
    if (!SDL_LoadWAV(file.c_str(), &format, &samples, &byteCount))
        throw DataError(file.string() + ": " + SDL_GetError());
    SDL_FreeWAV(samples);
    const double bytesPerSecond = SDL_AUDIO_BITSIZE(format.format) / 8.0 * format.channels * format.freq;
    return New<SoundClip>(file, byteCount / bytesPerSecond);
}

} // namespace Engine
