#pragma once

#include "runtime/dictionary.h"
#include "runtime/enum_names.h"

#include <algorithm>

namespace Nuvo {

class CommonEnumUtils {
public:
    /// Adds the names of all values of the enumeration to the dictionary. Does nothing if the dictionary isn't empty.
    template <NamedEnum E>
    static void InitEnumStringCache(Dictionary<E, std::string>& typeToStringMap) {
        if (!typeToStringMap.IsEmpty())
            return;
        for (const E value : EnumValues<E>())
            typeToStringMap.Set(value, EnumName(value));
    }

    template <NamedEnum E>
    static int32_t GetLargestEnumValue() {
        int32_t largest = INT32_MIN;
        for (const E value : EnumValues<E>())
            largest = std::max(largest, static_cast<int32_t>(value));
        return largest;
    }
};

} // namespace Nuvo
