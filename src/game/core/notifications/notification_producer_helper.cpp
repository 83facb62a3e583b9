#include "game/core/notifications/notification_producer_helper.h"

#include "runtime/numeric.h"
#include "runtime/unicode.h"

namespace Pellory {

int NotificationProducerHelper::IdOf(std::string_view text) {
    const std::u16string units = ToUtf16(text);
    std::array<uint32_t, 2> halves{5381, 5381};
    for (size_t i = 0; i < units.size() && units[i] != 0; ++i)
        halves[i % 2] = (halves[i % 2] * 33) ^ units[i];
    const auto hash = static_cast<int32_t>(halves[0] + halves[1] * 1566083941);
    return hash < 0 ? WrappingSubtract(0, hash) : hash;
}

} // namespace Pellory
