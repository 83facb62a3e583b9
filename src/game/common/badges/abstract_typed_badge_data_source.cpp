/*
 * Keeps a count for each type beside the total, and notifies the consumer at most once per update,
 * however many types changed.
 */
#include "game/common/badges/abstract_typed_badge_data_source.h"

#include "runtime/console.h"
#include "runtime/format.h"

namespace Pellory {

void AbstractTypedBadgeDataSource::SetTypedCounts(const Dictionary<int, int>& newCounts) {
    bool changed = countsByType.RemoveWhere([&](int type, int) { return !newCounts.Contains(type); }) > 0;
    for (const auto& [type, newCount] : newCounts) {
        // A missing type reads as 0, so a new type with a count of 0 is neither stored nor
        // reported.
        if (GetTypedCount(type) != newCount) {
            countsByType.Set(type, newCount);
            changed = true;
        }
    }
    if (changed)
        NotifyParent();
}

int AbstractTypedBadgeDataSource::GetCountByType(int countType) const {
    if (!countsByType.Contains(countType))
        Console::LogError(Format("Badge source does not have a count of type {0}", countType));
    return GetTypedCount(countType);
}

} // namespace Pellory
