#pragma once

#include "runtime/error.h"
#include "runtime/value.h"

namespace Nuvo {

/// Takes the row that a `DataError` complains of out of its list or dictionary, with an entry in the log. `path` is
/// where `data` lies. False when the fault lies in no row.
///
/// A row goes as a whole, with all that is in it: without one of its costs or rules, it would be free or open too
/// early.
bool LeaveOutSpoiltRow(const Value& data, std::string_view path, const DataError& fault);

/// Has `read` read `data`, in which a spoilt row costs only itself. It throws a `Fault` before it has any effect.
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
