#include "engine/sound/sound_clip.h"

#include "engine/sound/vorbis_reader.h"

namespace Engine {

Ref<SoundClip> SoundClip::Load(const std::filesystem::path& file) {
    // The reader is temporary: it only supplies the length, and the clip keeps the path.
    return New<SoundClip>(file, VorbisReader(file).Seconds());
}

} // namespace Engine
