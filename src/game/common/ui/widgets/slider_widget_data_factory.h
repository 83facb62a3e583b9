#pragma once

#include "runtime/value.h"

namespace Pellory {

class SliderWidgetDataFactory {
public:
    /// Writes the data of a slider into `data`, which may be a new `{}`, and returns it.
    static DictionaryRef PopulateSliderWidget(const DictionaryRef& data, float minimum, float maximum, float current) {
        data["min_value"] = minimum;
        data["max_value"] = maximum;
        data["value"] = current;
        return data;
    }
};

} // namespace Pellory
