#pragma once

#include <filesystem>
#include <memory>
#include <span>

struct OggVorbis_File;

namespace Engine {

/// Decodes an Ogg Vorbis file in small parts. The result is always stereo.
class VorbisReader {
public:
    static constexpr int samplesPerSecond = 44100;

    /// Throws `DataError` if the file isn't Ogg Vorbis, or its rate isn't `samplesPerSecond`.
    explicit VorbisReader(const std::filesystem::path& path);

    double Seconds() const;

    /// Fills `samples` with the next part of the file, where left and right samples alternate. If `loop` is true, the
    /// file starts again at its end. Otherwise, this fills the rest with silence and returns false.
    bool Read(std::span<float> samples, bool loop);

private:
    struct Closer {
        void operator()(OggVorbis_File* file) const;
    };

    std::unique_ptr<OggVorbis_File, Closer> file;
};

} // namespace Engine
