#pragma once

#include "engine/math/color.h"
#include "runtime/equality.h"

namespace Nuvo {

/// Setters use these functions to assign a member only if its value changes. They return whether it has changed.
class PropertyUtility {
public:
    template <class T>
    static bool SetStruct(T& currentValue, const std::type_identity_t<T>& newValue) {
        if (AreEqual(currentValue, newValue))
            return false;
        currentValue = newValue;
        return true;
    }

    static bool SetColor(Color& currentValue, Color newValue) { return SetStruct(currentValue, newValue); }

    /// Does the same as `SetStruct` for a `Ref` or a `Handle`. Two `Ref`s count as equal if their objects are equal.
    template <class Reference>
    static bool SetClass(Reference& currentValue, const std::type_identity_t<Reference>& newValue) {
        return SetStruct(currentValue, newValue);
    }
};

} // namespace Nuvo
