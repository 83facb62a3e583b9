#pragma once

#include "runtime/dictionary.h"

namespace Pellory {

struct Requirement;

/// Arranges the researches of one category on a grid, and finds the routes of the lines between them.
///
/// A line runs over places, which are numbered row by row. There are twice as many rows of places as rows of cells: the
/// even rows hold the cells, and the odd rows are the gaps between them.
class ResearchTreeLayout {
public:
    /// A step from one place to its neighbour.
    using Step = std::pair<int, int>;

    ResearchTreeLayout(const Dictionary<int, Ref<Requirement>>& requirements, int columnCount);

    int ColumnCount() const { return columnCount; }
    /// The researches row by row. An entry is null if its cell has no active requirement.
    const std::vector<Ref<Requirement>>& GetCellRequirementList() const { return cells; }

    /// The steps from a research to its prerequisite. Returns nothing if the prerequisite is in a lower row, if either
    /// is outside the grid, or if another research is in the way.
    std::optional<std::vector<Step>> Route(const Requirement& dependent, const Requirement& prerequisite) const;

    /// The index of the cell at a place, or -1 if the place is in a gap.
    static int ConToReqIndex(int place, int columnCount);

private:
    bool IsInside(const Requirement& requirement) const;
    int PlaceOf(const Requirement& requirement) const;

    int columnCount;
    int rowCount = 0;
    std::vector<Ref<Requirement>> cells;
};

} // namespace Pellory
