#pragma once

#include "runtime/hash_set.h"
#include "runtime/value.h"

namespace Nuvo {
struct PrerequisiteSet;
}

namespace Pellory {

/// Turns a prerequisite set into a list of cells, one for each condition that players may see
/// ("Common/PrerequisiteCell"). If several conditions belong together, a text cell in front of them
/// ("Common/PrerequisiteTextCell") says how many of them must be met, for example "All of the following".
class PrerequisiteWidgetDataFactory {
public:
    /// `SET_PREREQUISITE` is an empty cell. It separates some nested sets, such as "Or any ONE of the following", from
    /// the cells before them.
    enum class PrerequisiteCellType { BASIC_PREREQUISITE, SET_PREREQUISITE, TEXT_PREREQUISITE };
    using CellTypes = HashSet<PrerequisiteCellType>;

    /// Adds the cells for `prerequisites` to `cells`, and returns `cells`. Leaves out the cells whose type isn't in
    /// `cellTypes`. The identifier of a condition's cell is "prerequisite_basic_all" if
    /// `useUniversalCellForBasicPrerequisites` is set. Otherwise it contains the name of the condition's group.
    static ListRef Populate(const ListRef& cells, const Ref<PrerequisiteSet>& prerequisites, const CellTypes& cellTypes,
                            bool useUniversalCellForBasicPrerequisites);
};

} // namespace Pellory
