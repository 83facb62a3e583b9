#pragma once

#include "runtime/value.h"

namespace Nuvo {

/// One toast of the enumeration `T`. The queue never looks at its arguments.
template <class T>
struct ToastDatum : Object {
    ToastDatum() = default;
    ToastDatum(T type, const ValueDictionary& args) : type(type), args(args) {}

    T type{};
    ValueDictionary args;
};

} // namespace Nuvo
