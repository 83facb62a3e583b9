/*
 * Sorts positions instead of items, by merging neighbouring runs of growing width until one run
 * covers the whole list.
 */
#include "runtime/sort.h"

#include <algorithm>
#include <numeric>

namespace Engine::Detail {

std::vector<size_t> SortedOrder(size_t count, const std::function<bool(size_t, size_t)>& comesAfter) {
    // This is a bottom-up merge sort. Unlike `std::sort`, it is safe with comparisons that contradict themselves.
    std::vector<size_t> order(count);
    std::iota(order.begin(), order.end(), 0);
    std::vector<size_t> merged(count);
    // Runs of `width` items are already sorted here. Five items need the widths 1, 2 and 4.
    for (size_t width = 1; width < count; width *= 2) {
        for (size_t start = 0; start < count; start += 2 * width) {
            const size_t middle = std::min(start + width, count);
            const size_t end = std::min(middle + width, count);
            for (size_t out = start, left = start, right = middle; out < end; ++out) {
                // On a tie the left item goes first, which keeps the order of equal items. The
                // bounds are checked before the comparison, so its answers can't lead outside the
                // list.
                const bool takesRight = left == middle || (right < end && comesAfter(order[left], order[right]));
                merged[out] = order[takesRight ? right++ : left++];
            }
        }
        order.swap(merged);
    }
    return order;
}

} // namespace Engine::Detail
