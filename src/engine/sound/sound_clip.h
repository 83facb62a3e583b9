#pragma once

#include "engine/assets/asset.h"
#include "runtime/ref.h"

#include <filesystem>

namespace Engine {

/// An Ogg Vorbis file. Its length is known even without a sound device, so sounds always take the same time.
class SoundClip : public Asset {
public:
    SoundClip(std::filesystem::path file, double seconds) : file(std::move(file)), seconds(seconds) {}

    /// Throws `DataError` if `VorbisReader` doesn't support the file.
    static Ref<SoundClip> Load(const std::filesystem::path& file);

    const std::filesystem::path& File() const { return file; }
    double Seconds() const { return seconds; }

private:
    std::filesystem::path file;
    double seconds;
};

} // namespace Engine
