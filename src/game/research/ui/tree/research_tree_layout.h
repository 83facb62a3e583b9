#pragma once

#include "runtime/dictionary.h"

namespace Pellory {

struct Requirement;

/// The researches of one category on a grid, and the ways of the lines between them.
///
/// A line runs over places, which are numbered row by row. There are twice as many rows of places as of
/// cells: the even ones hold the cells, and the odd ones are the gaps between.
class ResearchTreeLayout {
public:
    /// From one place to its neighbour.
    using Step = std::pair<int, int>;

    ResearchTreeLayout(const Dictionary<int, Ref<Requirement>>& requirements, int columnCount);

    int ColumnCount() const { return columnCount; }
    /// Row by row, with null where there is no active requirement.
    const std::vector<Ref<Requirement>>& GetCellRequirementList() const { return cells; }

    /// The steps from a research to its prerequisite. Nothing when that lies lower or outside the grid, or when
    /// another research is in the way.
    std::optional<std::vector<Step>> Route(const Requirement& dependent, const Requirement& prerequisite) const;

    /// The cell at a place, or -1 in a gap.
    static int ConToReqIndex(int place, int columnCount);

private:
    bool IsInside(const Requirement& requirement) const;
    int PlaceOf(const Requirement& requirement) const;

    int columnCount;
    int rowCount = 0;
    std::vector<Ref<Requirement>> cells;
};

} // namespace Pellory
