#pragma once

#include "runtime/value.h"

namespace Pellory {

/// A model that knows what its widget shows.
class IWidgetDataConvertableModel {
public:
    virtual ~IWidgetDataConvertableModel() = default;

    /// Fills and returns `dataTarget`.
    virtual ValueDictionary ToWidgetData(const ValueDictionary& dataTarget) = 0;
};

} // namespace Pellory
