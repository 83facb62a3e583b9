#include "foundation/utility/stable_hash.h"

#include "runtime/unicode.h"

#include <array>

namespace Nuvo {

// Hashes the text up to its first null character. The result must never change. For example, the ids of scheduled
// notifications are made from it.
int32_t StableHash(std::string_view text) {
    const std::u16string units = ToUtf16(text);
    // Computes one djb2 hash of the units with an even index and one of those with an odd index, and combines both.
    std::array<uint32_t, 2> hashes{5381, 5381};
    for (size_t i = 0; i < units.size() && units[i] != 0; ++i)
        hashes[i % 2] = (hashes[i % 2] * 33) ^ units[i];
    return static_cast<int32_t>(hashes[0] + hashes[1] * 1566083941);
}

} // namespace Nuvo
