#pragma once

#include "engine/math/rect.h"

#include <algorithm>
#include <vector>

namespace Nuvo {

/// A type that a `QuadTree` can store: an object with the function `GetQuadTreePosition`, or a pointer to such an
/// object. This is a concept and not a base class, so that a tree can also store plain structs, such as coordinates.
template <class T>
concept IQuadTreeObject = requires(const T& object) { object.GetQuadTreePosition(); } ||
                          requires(const T& object) { object->GetQuadTreePosition(); };

/// Stores objects by their positions, and finds those within a rectangle.
///
/// When a node has more than `maxSize` objects, it moves them into four child nodes, which divide its area equally.
/// Objects outside the bounds of the tree may be dropped or not be found.
template <IQuadTreeObject T>
class QuadTree {
public:
    /// The depth at which nodes are no longer divided. Without this limit, many objects at the same position would
    /// divide nodes forever.
    static constexpr int maxDepth = 16;

    QuadTree(int maxSize, Rect bounds) : maxObjectCount(maxSize), bounds(bounds) {}

    /// Changes the bounds of the root. Existing child nodes keep their bounds and their objects.
    void SetBounds(Rect newBounds) { bounds = newBounds; }
    bool ContainsLocation(Vector2 location) const { return bounds.Contains(location); }

    /// Adds an object, even if the tree already contains an equal one.
    void Insert(T object) {
        if (!cells.empty()) {
            InsertIntoCell(std::move(object));
            return;
        }
        storedObjects.push_back(std::move(object));
        if (std::ssize(storedObjects) > maxObjectCount && depth < maxDepth)
            Split();
    }

    /// Removes one object that equals `object`. Does nothing if the object's position is outside the bounds.
    void Remove(const T& object) {
        if (!ContainsLocation(PositionOf(object)))
            return;
        const auto found = std::ranges::find_if(storedObjects, [&](const T& x) { return AreEqual(x, object); });
        if (found != storedObjects.end())
            storedObjects.erase(found);
        for (QuadTree& cell : cells)
            cell.Remove(object);
    }

    /// Returns the objects whose positions are in `area`. Positions on its right or top edge don't count.
    std::vector<T> RetrieveObjectsInArea(const Rect& area) const {
        std::vector<T> objects;
        Collect(area, objects);
        return objects;
    }

    /// Replaces the content of `returnedObjects` with the objects in `area`. Callers can use the same vector again and
    /// again.
    void RetrieveObjectsInArea(const Rect& area, std::vector<T>& returnedObjects) const {
        returnedObjects.clear();
        Collect(area, returnedObjects);
    }

    void Clear() {
        storedObjects.clear();
        cells.clear();
    }

private:
    static Vector2 PositionOf(const T& object) {
        if constexpr (requires { object.GetQuadTreePosition(); })
            return object.GetQuadTreePosition();
        else
            return object->GetQuadTreePosition();
    }

    /// Whether the rectangles overlap or touch. Touching must count, because a tree can contain objects even if its
    /// bounds have the size 0. Such bounds can't overlap with anything.
    static bool RectOverlap(const Rect& a, const Rect& b) {
        return a.x <= b.XMax() && b.x <= a.XMax() && a.y <= b.YMax() && b.y <= a.YMax();
    }

    void Split() {
        const Vector2 half = bounds.Size() * 0.5f;
        for (const Vector2 offset : {Vector2{half.x, 0}, Vector2{}, Vector2{0, half.y}, half}) {
            const Vector2 corner = bounds.Min() + offset;
            cells.emplace_back(maxObjectCount, Rect{corner.x, corner.y, half.x, half.y}).depth = depth + 1;
        }
        for (; !storedObjects.empty(); storedObjects.pop_back())
            InsertIntoCell(std::move(storedObjects.back()));
    }

    void InsertIntoCell(T object) {
        const Vector2 position = PositionOf(object);
        const auto cell = std::ranges::find_if(cells, [&](const QuadTree& c) { return c.ContainsLocation(position); });
        if (cell != cells.end())
            cell->Insert(std::move(object));
    }

    void Collect(const Rect& area, std::vector<T>& objects) const {
        if (!RectOverlap(bounds, area))
            return;
        for (const T& object : storedObjects) {
            if (area.Contains(PositionOf(object)))
                objects.push_back(object);
        }
        for (const QuadTree& cell : cells)
            cell.Collect(area, objects);
    }

    int maxObjectCount;
    int depth = 0;
    Rect bounds;
    std::vector<T> storedObjects;
    /// The child nodes, in the order lower right, lower left, upper left, upper right. Empty if the node isn't divided.
    std::vector<QuadTree> cells;
};

} // namespace Nuvo
