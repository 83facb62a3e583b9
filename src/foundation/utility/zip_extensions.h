#pragma once

#include "runtime/namespaces.h"

#include <string>
#include <string_view>

namespace Nuvo {

/// Compresses texts. The result is in the gzip format, written in Base64.
class ZipExtensions {
public:
    static std::string CompressToBase64(std::string_view text);

    /// Restores a text that `CompressToBase64` has compressed. Throws `DataError` if `text` has another format, or if
    /// it or the result is longer than `maxSize` bytes.
    static std::string DecompressFromBase64(std::string_view text);

    static constexpr size_t maxSize = 16 << 20;
};

} // namespace Nuvo
