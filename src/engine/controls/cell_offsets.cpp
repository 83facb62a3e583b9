#include "engine/controls/cell_offsets.h"

#include <algorithm>
#include <bit>
#include <utility>

namespace Engine {

CellOffsets::CellOffsets(std::vector<float> cellSizes, float spacing)
    : sizes(std::move(cellSizes)), spacing(spacing), sums(sizes.size() + 1) {
    for (int i = 1; i <= Count(); ++i) {
        sums[i] += sizes[i - 1] + spacing;
        if (const int parent = i + (i & -i); parent <= Count())
            sums[parent] += sums[i];
    }
}

void CellOffsets::Resize(int index, float size) {
    const float growth = size - std::exchange(sizes.at(index), size);
    for (int i = index + 1; i <= Count(); i += i & -i)
        sums[i] += growth;
}

float CellOffsets::StartOf(int index) const {
    double start = 0;
    for (int i = index; i > 0; i -= i & -i)
        start += sums.at(i);
    return static_cast<float>(start);
}

int CellOffsets::IndexAt(float offset) const {
    int index = 0;
    double rest = offset;
    for (int step = static_cast<int>(std::bit_floor(sizes.size())); step > 0; step /= 2) {
        if (index + step <= Count() && sums[index + step] <= rest) {
            index += step;
            rest -= sums[index];
        }
    }
    return std::min(index, Count() - 1);
}

} // namespace Engine
