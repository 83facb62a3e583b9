#pragma once

#include "runtime/callback.h"
#include "runtime/value.h"

namespace Nuvo {

/// One toast of the enumeration `T`. The queue never looks at its arguments.
template <class T>
struct ToastDatum : Object {
    ToastDatum() = default;
    ToastDatum(T type, const ValueDictionary& args, const Callback<bool()>& isOutdated = {})
        : type(type), args(args), isOutdated(isOutdated) {}

    T type{};
    ValueDictionary args;
    /// Asked when its turn comes, which may be after what it tells of. Unset for what stays true.
    Callback<bool()> isOutdated;
};

} // namespace Nuvo
