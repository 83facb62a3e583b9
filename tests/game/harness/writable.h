#pragma once

namespace Pellory {

/// Lets a test change a table's record in place, while no other thread reads it.
template <class T>
T& Writable(const T& record) {
    return const_cast<T&>(record);
}

} // namespace Pellory
