#pragma once

#include "runtime/namespaces.h"

#include <vector>

namespace Engine {

/// Computes where each cell of a list begins. It is a Fenwick tree, so finding a cell and resizing a cell both take
/// logarithmic time.
class CellOffsets {
public:
    CellOffsets() = default;
    CellOffsets(std::vector<float> sizes, float spacing);

    int Count() const { return static_cast<int>(sizes.size()); }
    float SizeOf(int index) const { return sizes.at(index); }
    void SetSize(int index, float size);

    float StartOf(int index) const;
    float TotalLength() const { return sizes.empty() ? 0 : StartOf(Count()) - spacing; }
    /// Returns the index of the last cell that begins at or before `offset`, or 0 if there is none. Returns -1 if there
    /// are no cells at all.
    int IndexAt(float offset) const;

private:
    std::vector<float> sizes;
    float spacing = 0;
    /// The entries of the Fenwick tree. Entry `i` is the total size of the last `n` cells before cell `i`, with the
    /// spacing after each of them. `n` is the lowest bit that is set in `i`, so it is 4 for cell 12.
    std::vector<double> sums{0};
};

} // namespace Engine
