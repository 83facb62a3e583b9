#pragma once

#include "runtime/value.h"

namespace Pellory {

struct Notice;

/// The cell of a notice about an ally: who did what with whose, and what that cost or earned.
class AllyNoticeWidgetDataFactory {
public:
    static void PopulateNoticeData(const ValueDictionary& data, const Notice& notice);
};

} // namespace Pellory
