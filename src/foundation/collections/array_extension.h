#pragma once

#include "foundation/collections/list_extension.h"
#include "runtime/date_time.h"

namespace Nuvo {

/// Rearranges a vector or an array in place.
class ArrayExtension {
public:
    template <class Array>
    static void FisherYatesShuffle(Array& array) {
        ListExtension::FisherYatesShuffle(array, 0, ListAccess::Count(array) - 1);
    }

    /// Rotates left by the clock's milliseconds since 1970.
    template <class Array>
    static void RandomRotate(Array& array) {
        if (array.size() < 2)
            return;
        const TimeSpan sinceEpoch = DateTime::UtcNow() - DateTime::UnixEpoch();
        const int64_t places = sinceEpoch.Ticks() / TimeSpan::ticksPerMillisecond % std::ssize(array);
        if (places > 0)
            std::rotate(array.begin(), array.begin() + places, array.end());
    }
};

} // namespace Nuvo
