#pragma once

#include "runtime/value.h"

namespace Pellory {

struct Notice;

/// Fills the widget data of a notice about an ally: the players involved, and what the ally has cost or earned.
class AllyNoticeWidgetDataFactory {
public:
    static void PopulateNoticeData(const DictionaryRef& data, const Notice& notice);
};

} // namespace Pellory
