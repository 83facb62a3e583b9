#pragma once

#include "runtime/hash_set.h"
#include "runtime/value.h"

namespace Nuvo {
struct PrerequisiteSet;
}

namespace Pellory {

/// Flattens a set of rules into cells: "prerequisite_text" for each "All of the following" and the like
/// ("Common/PrerequisiteTextCell"), and one for each condition ("Common/PrerequisiteCell").
class PrerequisiteWidgetDataFactory {
public:
    /// A set cell only marks where a deeply nested set begins.
    enum class PrerequisiteCellType { BASIC_PREREQUISITE, SET_PREREQUISITE, TEXT_PREREQUISITE };
    using CellTypes = HashSet<PrerequisiteCellType>;

    /// Adds the cells of those types to `cells`, which it returns; a null set has none. A condition's cell is
    /// "prerequisite_basic_all" when universal, and else named after its group.
    static ValueList Populate(const ValueList& cells, const Ref<PrerequisiteSet>& prerequisites,
                              const CellTypes& cellTypes, bool useUniversalCellForBasicPrerequisites);
};

} // namespace Pellory
