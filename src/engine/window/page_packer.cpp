#include "engine/window/page_packer.h"

#include <algorithm>

namespace Engine {
namespace {

/// The heights of rows are multiples of this, in pixels. So when a block is given back, blocks of similar heights fit
/// into its place.
constexpr int heightStep = 16;

/// Joins `gap` with the next free part of its row if there is no block between them. `gaps` maps the x coordinate of
/// each free part of the row to its width.
void JoinWithNextIfTouching(std::map<int, int>& gaps, std::map<int, int>::iterator gap) {
    if (const auto next = std::next(gap); next != gaps.end() && next->first == gap->first + gap->second) {
        gap->second += next->second;
        gaps.erase(next);
    }
}

} // namespace

std::optional<Vector2Int> PagePacker::Reserve(Vector2Int size) {
    const int roundedHeight = std::min((size.y + heightStep - 1) / heightStep * heightStep, side);
    const auto findGap = [&](Row& row) {
        return std::ranges::find_if(row.gaps, [&](const auto& gap) {
            const auto& [x, width] = gap;
            return width >= size.x;
        });
    };
    // An empty row can still be divided. In any other row, a block that is much lower than the row would waste space.
    const auto hasSuitableHeight = [&](const Row& row) {
        return row.IsEmpty() ? row.height >= roundedHeight : row.height >= size.y && row.height <= 2 * roundedHeight;
    };
    auto best = rowsByY.end();
    for (auto candidate = rowsByY.begin(); candidate != rowsByY.end(); ++candidate) {
        Row& row = candidate->second;
        const bool hasRoom = hasSuitableHeight(row) && findGap(row) != row.gaps.end();
        if (hasRoom && (best == rowsByY.end() || row.height < best->second.height))
            best = candidate;
    }
    if (best == rowsByY.end())
        return std::nullopt;
    auto& [y, row] = *best;
    if (row.IsEmpty() && row.height > roundedHeight) {
        // Divides the empty row. Its lower part becomes another empty row.
        rowsByY.emplace(y + roundedHeight, Row{row.height - roundedHeight});
        row.height = roundedHeight;
    }
    const auto [x, width] = *findGap(row);
    row.gaps.erase(x);
    if (width > size.x)
        row.gaps.emplace(x + size.x, width - size.x);
    return Vector2Int{x, y};
}

void PagePacker::GiveBack(const PixelBlock& block) {
    const auto row = rowsByY.find(block.corner.y);
    std::map<int, int>& gaps = row->second.gaps;
    const auto gap = gaps.emplace(block.corner.x, block.size.x).first;
    JoinWithNextIfTouching(gaps, gap);
    if (gap != gaps.begin())
        JoinWithNextIfTouching(gaps, std::prev(gap));
    if (!row->second.IsEmpty())
        return;
    // Joins the row with the empty rows below and above it.
    if (const auto next = std::next(row); next != rowsByY.end() && next->second.IsEmpty()) {
        row->second.height += next->second.height;
        rowsByY.erase(next);
    }
    if (row != rowsByY.begin() && std::prev(row)->second.IsEmpty()) {
        std::prev(row)->second.height += row->second.height;
        rowsByY.erase(row);
    }
}

} // namespace Engine
