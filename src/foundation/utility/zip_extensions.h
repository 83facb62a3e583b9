#pragma once

#include "runtime/namespaces.h"

#include <string>
#include <string_view>

namespace Nuvo {

/// Texts in a form that fits into a chat message: gzip, in Base64.
class ZipExtensions {
public:
    static std::string CompressToBase64(std::string_view text);

    /// Throws a `DataError` for anything else, and for a text beyond `maxSize`.
    static std::string DecompressFromBase64(std::string_view text);

    static constexpr size_t maxSize = 16 << 20;
};

} // namespace Nuvo
