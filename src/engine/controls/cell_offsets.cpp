#include "engine/controls/cell_offsets.h"

#include <algorithm>
#include <bit>
#include <utility>

namespace Engine {

CellOffsets::CellOffsets(std::vector<float> cellSizes, float spacing)
    : sizes(std::move(cellSizes)), spacing(spacing), sums(sizes.size() + 1) {
    // Builds the Fenwick tree; see `sums`. Each entry is also a part of its parent, if it has one.
    for (int i = 1; i <= Count(); ++i) {
        sums[i] += sizes[i - 1] + spacing;
        if (const int parent = i + (i & -i); parent <= Count())
            sums[parent] += sums[i];
    }
}

void CellOffsets::SetSize(int index, float size) {
    const float growth = size - sizes.at(index);
    sizes[index] = size;
    // Updates the entries of the Fenwick tree that contain this cell.
    for (int i = index + 1; i <= Count(); i += i & -i)
        sums[i] += growth;
}

float CellOffsets::StartOf(int index) const {
    // Adds up the entries of the Fenwick tree that together contain all cells before this one.
    double start = 0;
    for (int i = index; i > 0; i -= i & -i)
        start += sums.at(i);
    return static_cast<float>(start);
}

int CellOffsets::IndexAt(float offset) const {
    int index = 0;
    double remainingOffset = offset;
    // Goes down the Fenwick tree. Each step skips a group of cells if the group and its spacing end at or before the
    // offset.
    for (int step = static_cast<int>(std::bit_floor(sizes.size())); step > 0; step /= 2) {
        if (index + step <= Count() && sums[index + step] <= remainingOffset) {
            index += step;
            remainingOffset -= sums[index];
        }
    }
    return std::min(index, Count() - 1);
}

} // namespace Engine
