#pragma once

#include "game/common/badges/abstract_badge_data_source.h"
#include "runtime/dictionary.h"

namespace Pellory {

/// A badge source that also has a separate count for each of several types, such as the tabs of a screen.
class AbstractTypedBadgeDataSource : public AbstractBadgeDataSource {
public:
    /// Replaces the counts of all types. This doesn't change the source's total count.
    void SetTypedCounts(const Dictionary<int, int>& newCounts);
    int GetTypedCount(int type) const { return countsByType.Get(type); }
    /// Like `GetTypedCount`, but logs an error if the count for this type is missing. It can be missing if it is 0.
    int GetCountByType(int countType) const;

private:
    Dictionary<int, int> countsByType;
};

} // namespace Pellory
