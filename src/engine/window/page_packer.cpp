#include "engine/window/page_packer.h"

#include <algorithm>

namespace Engine {
namespace {

/// The heights of rows are multiples of this, in pixels. So when a block is given back, blocks of similar heights fit
/// into its place.
constexpr int heightStep = 16;

/// Joins `gap` with the next free part of its row if there is no block between them. `gaps` maps the x coordinate of
/// each free part of the row to its width.
void JoinGaps(std::map<int, int>& gaps, std::map<int, int>::iterator gap) {
    if (const auto next = std::next(gap); next != gaps.end() && next->first == gap->first + gap->second) {
        gap->second += next->second;
        gaps.erase(next);
    }
}

} // namespace

std::optional<Vector2Int> PagePacker::Reserve(Vector2Int size) {
    const int rowHeight = std::min((size.y + heightStep - 1) / heightStep * heightStep, side);
    const auto findGap = [&](Row& row) {
        return std::ranges::find_if(row.gaps, [&](const auto& gap) {
            const auto& [x, width] = gap;
            return width >= size.x;
        });
    };
    // An empty row can still be divided. In any other row, the block should not waste more than half of the height.
    const auto hasSuitableHeight = [&](const Row& row) {
        return row.IsEmpty() ? row.height >= rowHeight : row.height >= size.y && row.height <= 2 * rowHeight;
    };
    auto best = rows.end();
    for (auto row = rows.begin(); row != rows.end(); ++row) {
        if (hasSuitableHeight(row->second) && findGap(row->second) != row->second.gaps.end() &&
            (best == rows.end() || row->second.height < best->second.height))
            best = row;
    }
    if (best == rows.end())
        return std::nullopt;
    auto& [y, row] = *best;
    if (row.IsEmpty() && row.height > rowHeight) {
        // Divides the empty row. Its lower part becomes another empty row.
        rows.emplace(y + rowHeight, Row{row.height - rowHeight});
        row.height = rowHeight;
    }
    const auto [x, width] = *findGap(row);
    row.gaps.erase(x);
    if (width > size.x)
        row.gaps.emplace(x + size.x, width - size.x);
    return Vector2Int{x, y};
}

void PagePacker::GiveBack(const PixelBlock& block) {
    const auto row = rows.find(block.corner.y);
    std::map<int, int>& gaps = row->second.gaps;
    const auto gap = gaps.emplace(block.corner.x, block.size.x).first;
    JoinGaps(gaps, gap);
    if (gap != gaps.begin())
        JoinGaps(gaps, std::prev(gap));
    if (!row->second.IsEmpty())
        return;
    // Joins the row with the empty rows below and above it.
    if (const auto next = std::next(row); next != rows.end() && next->second.IsEmpty()) {
        row->second.height += next->second.height;
        rows.erase(next);
    }
    if (row != rows.begin() && std::prev(row)->second.IsEmpty()) {
        std::prev(row)->second.height += row->second.height;
        rows.erase(row);
    }
}

} // namespace Engine
