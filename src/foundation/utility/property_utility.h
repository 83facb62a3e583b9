#pragma once

#include "engine/math/color.h"
#include "runtime/equality.h"

namespace Nuvo {

/// Each assigns a value that differs and says whether it did, so that a setter redraws only then.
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

    /// For a `Ref`, whose target decides what is equal, or a `Handle`.
    template <class Reference>
    static bool SetClass(Reference& currentValue, const std::type_identity_t<Reference>& newValue) {
        return SetStruct(currentValue, newValue);
    }
};

} // namespace Nuvo
