#pragma once

#include "runtime/value.h"

namespace Pellory {

struct Ally;

/// Fills the widget data of a cell about an ally, and of the ally's detail view.
class AllyWidgetDataFactory {
public:
    /// Fills `data` with the values of the ally. Uses the store's record of the ally if there is one, because it may be
    /// newer. `initiallyHiredByMe` says whether the player had already hired the ally when the screen received it.
    static void PopulateAllyData(const DictionaryRef& data, const Ref<Ally>& ally, bool initiallyHiredByMe);

    /// Returns a text such as "+12.5%", here for 1250 basis points.
    static std::string FormatMultiplier(float basisPoints);
};

} // namespace Pellory
