#pragma once

#include "engine/math/rect.h"

#include <vector>

namespace Nuvo {

/// A closed outline. Its last point repeats the first, so each two neighbours are an edge.
class UIPath {
public:
    explicit UIPath(std::vector<Vector2> points) : path(std::move(points)) {}

    const std::vector<Vector2>& GetPathPoints() const { return path; }

private:
    std::vector<Vector2> path;
};

/// The outlines of a set of rectangles, in the order of adding.
class UIPolygon {
public:
    void AddRect(const Rect& rect);
    /// An octagon that touches the middle of each side, with its corners `offset` inside the rectangle's.
    void AddRectSoft(const Rect& rect, float offset);
    void ClearPaths() { paths.clear(); }

    auto begin() const { return paths.begin(); }
    auto end() const { return paths.end(); }

private:
    std::vector<UIPath> paths;
};

} // namespace Nuvo
