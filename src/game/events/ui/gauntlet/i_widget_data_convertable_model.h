#pragma once

#include "runtime/value.h"

namespace Pellory {

/// An object that can write its own widget data.
class IWidgetDataConvertableModel {
public:
    virtual ~IWidgetDataConvertableModel() = default;

    /// Fills and returns `dataTarget`.
    virtual DictionaryRef ToWidgetData(const DictionaryRef& dataTarget) = 0;
};

} // namespace Pellory
