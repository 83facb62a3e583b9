#include "game/core/notifications/notification_producer_helper.h"

#include "foundation/utility/stable_hash.h"
#include "runtime/numeric.h"

namespace Pellory {

int NotificationProducerHelper::IdOf(std::string_view text) {
    const int32_t hash = StableHash(text);
    // The smallest number has no positive counterpart, so it stays negative.
    return hash < 0 ? WrappingSubtract(0, hash) : hash;
}

} // namespace Pellory
