#include "engine/sound/vorbis_reader.h"

#include "runtime/error.h"

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

#include <algorithm>

namespace Engine {

VorbisReader::VorbisReader(const std::filesystem::path& path) {
    auto opened = std::make_unique<OggVorbis_File>();
    if (ov_fopen(path.c_str(), opened.get()) != 0)
        throw DataError(path.string() + " is no Ogg Vorbis file");
    // `file` later calls `ov_clear`, which is for files that `ov_fopen` has opened.
    file.reset(opened.release());
    if (ov_info(file.get(), /*link=*/-1)->rate != samplesPerSecond)
        throw DataError(path.string() + " has not " + std::to_string(samplesPerSecond) + " samples a second");
}

void VorbisReader::Closer::operator()(OggVorbis_File* file) const {
    ov_clear(file);
    delete file;
}

double VorbisReader::Seconds() const {
    return ov_time_total(file.get(), /*i=*/-1);
}

bool VorbisReader::Read(std::span<float> samples, bool loop) {
    bool isAtBeginning = false;
    while (!samples.empty()) {
        float** channels = nullptr;
        const long count = ov_read_float(file.get(), &channels, static_cast<int>(samples.size() / 2), nullptr);
        if (count == OV_HOLE)
            continue;
        if (count <= 0) {
            // Stop at the end of the file, unless it loops. Also stop if nothing was read since the last start from the
            // beginning: the file then has no samples, and this loop would never end.
            if (!loop || isAtBeginning || ov_pcm_seek(file.get(), 0) != 0)
                break;
            isAtBeginning = true;
            continue;
        }
        isAtBeginning = false;
        const float* left = channels[0];
        const float* right = channels[ov_info(file.get(), /*link=*/-1)->channels > 1 ? 1 : 0];
        for (long i = 0; i < count; i++) {
            samples[2 * i] = left[i];
            samples[2 * i + 1] = right[i];
        }
        samples = samples.subspan(2 * count);
    }
    std::ranges::fill(samples, 0.0f);
    return samples.empty();
}

} // namespace Engine
