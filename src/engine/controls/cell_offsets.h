#pragma once

#include "runtime/namespaces.h"

#include <vector>

namespace Engine {

/// Where each of a row of cells begins. A Fenwick tree, so that finding a cell and resizing one
/// both take logarithmic time.
class CellOffsets {
public:
    CellOffsets() = default;
    CellOffsets(std::vector<float> sizes, float spacing);

    int Count() const { return static_cast<int>(sizes.size()); }
    float SizeOf(int index) const { return sizes.at(index); }
    void Resize(int index, float size);

    float StartOf(int index) const;
    float Total() const { return sizes.empty() ? 0 : StartOf(Count()) - spacing; }
    /// The last cell that begins at or before `offset`, or else the first; -1 without cells.
    int IndexAt(float offset) const;

private:
    std::vector<float> sizes;
    float spacing = 0;
    /// Entry `i` sums the `i & -i` cells before cell `i`, each with its spacing.
    std::vector<double> sums{0};
};

} // namespace Engine
