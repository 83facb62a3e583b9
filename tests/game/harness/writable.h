#pragma once

namespace Pellory {

/// Lets a test change a constant record, such as a row of a table. No other thread may read the record at that time.
template <class T>
T& Writable(const T& record) {
    return const_cast<T&>(record);
}

} // namespace Pellory
