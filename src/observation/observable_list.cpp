/*
 * Bounds check behind the indexed reads and edits of `ObservableList`.
 */
#include "observation/observable_list.h"

namespace Nuvo {

void CheckListRange(int index, int count, int size) {
    // Subtracts, because `index + count` could overflow.
    if (index < 0 || count < 0 || index > size - count)
        throw ArgumentOutOfRangeError(Format("{0} items from index {1} are outside a list of {2}", count, index, size));
}

} // namespace Nuvo
