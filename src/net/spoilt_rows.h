#pragma once

#include "runtime/error.h"
#include "runtime/value.h"

namespace Nuvo {

/// Removes the row that caused a `DataError`, and logs the error. A row is a record in a list or dictionary. `path` is
/// the path of `data` in the answer. Returns false if the error isn't inside a row.
///
/// The whole row is removed, not just the part with the error. If a research only lost one of its costs or
/// prerequisites, it could be free, or available too early.
bool LeaveOutSpoiltRow(const Value& data, std::string_view path, const DataError& fault);

/// Calls `read`, which reads `data`. If a row can't be read, the row is removed and `read` is called again, so that the
/// rest isn't lost. `read` must throw its `Fault` before it has any effect.
template <class Fault = DataError, class Read>
auto ReadWithoutSpoiltRows(const Value& data, std::string_view path, Read read) {
    while (true) {
        try {
            return read();
        } catch (const Fault& fault) {
            if (!LeaveOutSpoiltRow(data, path, fault))
                throw;
        }
    }
}

} // namespace Nuvo
