#pragma once

#include "runtime/error.h"
#include "runtime/value.h"

namespace Nuvo {

/// Removes from `data` the row that caused the error `readError`, and logs this error. Returns false if it finds no
/// such row. `path` is the path of `data` in error messages.
///
/// Rows are the items of a list with records, and the entries of a dictionary with records whose key is an id. A key
/// that begins with a letter doesn't count as an id. The whole row is removed, not just the part with the error. If a
/// research only lost one of its costs or prerequisites, it could be free, or available too early.
bool LeaveOutSpoiltRow(const Value& data, std::string_view path, const DataError& readError);

/// Calls `read`, which reads `data`. If `read` throws a `Fault` because of one row, removes this row and calls `read`
/// again, so that the other rows aren't lost. So `read` must throw before it has any effect.
template <class Fault = DataError, class Read>
auto ReadRemovingSpoiltRows(const Value& data, std::string_view path, Read read) {
    while (true) {
        try {
            return read();
        } catch (const Fault& readError) {
            if (!LeaveOutSpoiltRow(data, path, readError))
                throw;
        }
    }
}

} // namespace Nuvo
