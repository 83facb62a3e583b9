#pragma once

#include <filesystem>
#include <memory>
#include <span>

struct OggVorbis_File;

namespace Engine {

/// Decodes an Ogg Vorbis file piece by piece, as stereo.
class VorbisReader {
public:
    static constexpr int samplesPerSecond = 44100;

    /// Throws `DataError` when it is no such file, or has another rate.
    explicit VorbisReader(const std::filesystem::path& path);

    double Seconds() const;

    /// Fills all of it, left and right in turn: beyond the end with silence, or in a loop with the beginning.
    /// Returns false when nothing is left.
    bool Read(std::span<float> samples, bool loop);

private:
    struct Closer {
        void operator()(OggVorbis_File* file) const;
    };

    std::unique_ptr<OggVorbis_File, Closer> file;
};

} // namespace Engine
