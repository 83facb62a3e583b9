#pragma once

#include "runtime/dictionary.h"

namespace Pellory {

struct Requirement;

/// Arranges the researches of one category in a grid of cells, and finds the routes of the lines between them.
///
/// The lines run on a finer grid, which has an additional row in each gap between two rows of cells. A position in this
/// grid is called a place. Places are numbered row by row, from 0.
class ResearchTreeLayout {
public:
    /// A piece of a line, which connects two neighbouring places of the grid. Contains the numbers of these places.
    using Step = std::pair<int, int>;

    ResearchTreeLayout(const Dictionary<int, Ref<Requirement>>& requirements, int columnCount);

    int ColumnCount() const { return columnCount; }
    /// The researches row by row. An entry is null if its cell has no active requirement.
    const std::vector<Ref<Requirement>>& GetCellRequirementList() const { return cells; }

    /// Returns the pieces of the line from a research to its prerequisite. Returns nothing if there is no route,
    /// because the prerequisite is further down in the tree, one of the two is outside the grid, or another research is
    /// in the way.
    std::optional<std::vector<Step>> Route(const Requirement& dependent, const Requirement& prerequisite) const;

    /// Returns the index of the cell at `place`, which is a position in the grid of the lines. Returns -1 if the place
    /// is in a gap between two rows of cells.
    static int ConToReqIndex(int place, int columnCount);

private:
    int RowOf(int place) const { return place / columnCount; }
    int ColumnOf(int place) const { return place % columnCount; }
    int CellIndexAt(int place) const { return ConToReqIndex(place, columnCount); }
    Ref<Requirement> ResearchAt(int place) const;
    bool IsInside(const Requirement& requirement) const;
    int PlaceOf(const Requirement& requirement) const;

    int columnCount;
    int rowCount = 0;
    std::vector<Ref<Requirement>> cells;
};

} // namespace Pellory
