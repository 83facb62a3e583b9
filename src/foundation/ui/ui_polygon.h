#pragma once

#include "engine/math/rect.h"

#include <vector>

namespace Nuvo {

/// A closed outline. The last point is the same as the first, so there is an edge between each point and the next.
class UIPath {
public:
    explicit UIPath(std::vector<Vector2> points) : path(std::move(points)) {}

    const std::vector<Vector2>& GetPathPoints() const { return path; }

private:
    std::vector<Vector2> path;
};

/// The outlines of several rectangles, in the order in which they were added.
class UIPolygon {
public:
    void AddRect(const Rect& rect);
    /// Adds an octagon within the rectangle. Four of its corners are the middles of the rectangle's sides. The other
    /// four are the corners of the rectangle, moved inwards by `offset` in x and y.
    void AddRectSoft(const Rect& rect, float offset);
    void ClearPaths() { paths.clear(); }

    auto begin() const { return paths.begin(); }
    auto end() const { return paths.end(); }

private:
    std::vector<UIPath> paths;
};

} // namespace Nuvo
