#include "game/research/ui/tree/research_tree_layout.h"

#include "game/research/records/requirement.h"

namespace Pellory {

ResearchTreeLayout::ResearchTreeLayout(const Dictionary<int, Ref<Requirement>>& requirements, int columnCount)
    : columnCount(columnCount) {
    // The rows are numbered from 1.
    for (const auto& [id, requirement] : requirements)
        rowCount = std::max(rowCount, requirement->row);
    cells.resize(static_cast<size_t>(rowCount) * columnCount);
    for (const auto& [id, requirement] : requirements) {
        if (!IsInside(*requirement))
            continue;
        const int cellIndex = CellIndexAt(PlaceOf(*requirement));
        // If several requirements have the same cell, only the last one counts, even if it is inactive.
        cells.at(cellIndex) = requirement->active ? requirement : nullptr;
    }
}

std::optional<std::vector<ResearchTreeLayout::Step>> ResearchTreeLayout::Route(const Requirement& dependent,
                                                                               const Requirement& prerequisite) const {
    if (!IsInside(dependent) || !IsInside(prerequisite) || prerequisite.row > dependent.row)
        return std::nullopt;

    const int start = PlaceOf(dependent);
    const int target = PlaceOf(prerequisite);
    const int startRow = RowOf(start);
    const int targetRow = RowOf(target);
    const int rowAboveDependent = startRow - 1;
    const int rowBelowPrerequisite = targetRow + 1;
    // Between two researches in the same row, the line runs along this row. Otherwise, it goes up from the dependent
    // research, and can run sideways in only one row: just above the dependent research if `lowHorizontal` is true, and
    // otherwise just below the prerequisite.
    int sidewaysRow = dependent.lowHorizontal ? rowAboveDependent : rowBelowPrerequisite;
    if (startRow == targetRow)
        sidewaysRow = startRow;
    std::vector<Step> steps;
    int place = start;
    while (place != target) {
        const int columnsToTarget = ColumnOf(target) - ColumnOf(place);
        const bool goesSideways = columnsToTarget != 0 && RowOf(place) == sidewaysRow;
        const int placeAbove = place - columnCount;
        const int nextPlace = goesSideways ? place + (columnsToTarget > 0 ? 1 : -1) : placeAbove;
        const Ref<Requirement> researchOnRoute = ResearchAt(nextPlace);
        if (researchOnRoute && researchOnRoute->id != prerequisite.id)
            return std::nullopt;
        steps.emplace_back(place, nextPlace);
        place = nextPlace;
    }
    return steps;
}

Ref<Requirement> ResearchTreeLayout::ResearchAt(int place) const {
    const int cell = CellIndexAt(place);
    const bool isInGap = cell < 0;
    return isInGap ? nullptr : cells.at(cell);
}

int ResearchTreeLayout::ConToReqIndex(int place, int columnCount) {
    const int row = place / columnCount;
    const bool isInGap = row % 2 != 0;
    return isInGap ? -1 : place % columnCount + columnCount * (row / 2);
}

bool ResearchTreeLayout::IsInside(const Requirement& requirement) const {
    return 1 <= requirement.row && requirement.row <= rowCount && 1 <= requirement.column &&
           requirement.column <= columnCount;
}

int ResearchTreeLayout::PlaceOf(const Requirement& requirement) const {
    // Only every second row of places contains cells. The others are the gaps between them.
    const int placeRow = 2 * (requirement.row - 1);
    return requirement.column - 1 + columnCount * placeRow;
}

} // namespace Pellory
