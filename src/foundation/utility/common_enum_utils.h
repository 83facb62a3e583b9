#pragma once

#include "runtime/dictionary.h"
#include "runtime/enum_names.h"

#include <algorithm>

namespace Nuvo {

class CommonEnumUtils {
public:
    /// Fills an empty cache with the name of each value.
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
