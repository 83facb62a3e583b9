#pragma once

#include "foundation/collections/list_extension.h"
#include "runtime/date_time.h"

namespace Nuvo {

/// Functions that rearrange the items of a vector or an array in place.
class ArrayExtension {
public:
    template <class Array>
    static void FisherYatesShuffle(Array& array) {
        ListExtension::FisherYatesShuffle(array, 0, ListAccess::Count(array) - 1);
    }

    /// Rotates the items to the left by a seemingly random number of places, which is the current time in milliseconds.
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
