#pragma once

#include "game/common/badges/abstract_badge_data_source.h"
#include "runtime/dictionary.h"

namespace Pellory {

/// A source that also keeps a count for each of several types, such as the tabs of a screen.
class AbstractTypedBadgeDataSource : public AbstractBadgeDataSource {
public:
    /// Leaves the total alone.
    void SetTypedCounts(const Dictionary<int, int>& newCounts);
    int GetTypedCount(int type) const { return countsByType.Get(type); }
    /// The same, but logs an error for a type that has no count.
    int GetCountByType(int countType) const;

private:
    Dictionary<int, int> countsByType;
};

} // namespace Pellory
