#include "foundation/utility/stable_hash.h"

#include "runtime/unicode.h"

#include <array>

namespace Nuvo {

int32_t StableHash(std::string_view text) {
    const std::u16string units = ToUtf16(text);
    std::array<uint32_t, 2> halves{5381, 5381};
    for (size_t i = 0; i < units.size() && units[i] != 0; ++i)
        halves[i % 2] = (halves[i % 2] * 33) ^ units[i];
    return static_cast<int32_t>(halves[0] + halves[1] * 1566083941);
}

} // namespace Nuvo
