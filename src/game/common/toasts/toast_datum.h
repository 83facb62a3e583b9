#pragma once

#include "runtime/callback.h"
#include "runtime/value.h"

namespace Nuvo {

/// One toast. `T` is the enumeration of toast types. `ToastManager` never reads `args`.
template <class T>
struct ToastDatum : Object {
    ToastDatum() = default;
    ToastDatum(T type, const DictionaryRef& args, const Callback<bool()>& isOutdated = {})
        : type(type), args(args), isOutdated(isOutdated) {}

    T type{};
    DictionaryRef args;
    /// Called just before the toast is shown. If it returns true, the toast is skipped, because its message is no
    /// longer true. Unset if the message stays true.
    Callback<bool()> isOutdated;
};

} // namespace Nuvo
