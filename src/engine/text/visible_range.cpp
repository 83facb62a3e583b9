#include "engine/text/visible_range.h"

#include "engine/text/text_layout.h"

#include <algorithm>

namespace Engine {
namespace {

/// A part of the text that is shown or hidden as a whole, such as a line or a cluster of characters. `from` and `to`
/// are the positions where it begins and ends in the direction of scrolling.
struct Cell {
    int firstCharacter;
    float from;
    float to;
};

std::vector<Cell> CellsOfLines(const TextLayout& layout) {
    std::vector<Cell> cells;
    for (const TextLine& line : layout.Lines())
        cells.push_back({line.start, -line.Top(), -line.Bottom()});
    return cells;
}

std::vector<Cell> CellsOfClusters(const TextLayout& layout) {
    std::vector<Cell> cells;
    for (int i = 0; i < layout.CharacterCount(); ++i) {
        const bool startsCluster = layout.Shaped().Characters()[i].startsCluster;
        const auto& placedCharacter = layout.Characters()[i];
        // `FindCell` needs a cell at the beginning of the text.
        if (startsCluster || i == 0)
            cells.push_back({i, placedCharacter.left, placedCharacter.right});
    }
    // The caret can also be after the last character.
    const float end = layout.CaretBox(layout.CharacterCount()).x;
    cells.push_back({layout.CharacterCount(), end, end});
    return cells;
}

size_t FindCell(const std::vector<Cell>& cells, int index) {
    return std::ranges::upper_bound(cells, index, {}, &Cell::firstCharacter) - cells.begin() - 1;
}

} // namespace

void VisibleRange::ScrollToCaret(const TextLayout& layout, int caret) {
    const bool wraps = layout.Settings().wraps;
    const std::vector<Cell> cells = wraps ? CellsOfLines(layout) : CellsOfClusters(layout);
    const Vector2 labelSize = layout.Settings().bounds.Size();
    const float room = wraps ? labelSize.y : labelSize.x;
    const auto fits = [&](size_t first, size_t last) { return cells[last].to - cells[first].from <= room + 0.01f; };

    const size_t caretCell = FindCell(cells, caret);
    size_t first = std::min(FindCell(cells, start), caretCell);
    size_t last = caretCell;
    // Scrolls forward until the caret is visible, and back as long as the whole rest of the text fits. Then adds what
    // still fits after the caret.
    while (first < caretCell && !fits(first, caretCell))
        ++first;
    while (first > 0 && fits(first - 1, cells.size() - 1))
        --first;
    while (last + 1 < cells.size() && fits(first, last + 1))
        ++last;

    start = cells[first].firstCharacter;
    end = last + 1 < cells.size() ? cells[last + 1].firstCharacter : layout.CharacterCount();
    // If the text continues after the range, a line feed at the end of the range is left out. Otherwise, the label
    // would show an empty line after it.
    if (last + 1 < cells.size() && layout.Shaped().Units()[end - 1] == '\n')
        --end;
}

} // namespace Engine
