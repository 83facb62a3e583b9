#pragma once

#include "engine/math/rect.h"

#include <algorithm>
#include <vector>

namespace Nuvo {

/// What a `QuadTree` stores, by value or by reference. A concept, so that a coordinate stays a plain struct.
template <class T>
concept IQuadTreeObject = requires(const T& object) { object.GetQuadTreePosition(); } ||
                          requires(const T& object) { object->GetQuadTreePosition(); };

/// Finds the objects in a rectangle. A node keeps a list until that passes the maximum, and then
/// hands its objects down to four equal cells; from then on it ignores objects outside its bounds.
template <IQuadTreeObject T>
class QuadTree {
public:
    /// Nodes this deep keep their objects however many they are, since no split parts equal positions.
    static constexpr int maxDepth = 16;

    QuadTree(int maxSize, Rect bounds) : maxObjectCount(maxSize), bounds(bounds) {}

    /// Cells that exist keep their bounds, and no object moves.
    void SetBounds(Rect newBounds) { bounds = newBounds; }
    bool ContainsLocation(Vector2 location) const { return bounds.Contains(location); }

    /// Equal objects may be stored more than once.
    void Insert(T object) {
        if (!cells.empty()) {
            InsertIntoCell(std::move(object));
            return;
        }
        storedObjects.push_back(std::move(object));
        if (std::ssize(storedObjects) > maxObjectCount && depth < maxDepth)
            Split();
    }

    /// Removes one equal object.
    void Remove(const T& object) {
        if (!ContainsLocation(PositionOf(object)))
            return;
        const auto found = std::ranges::find_if(storedObjects, [&](const T& x) { return AreEqual(x, object); });
        if (found != storedObjects.end())
            storedObjects.erase(found);
        for (QuadTree& cell : cells)
            cell.Remove(object);
    }

    /// The area's right and top edges are outside it.
    std::vector<T> RetrieveObjectsInArea(const Rect& area) const {
        std::vector<T> objects;
        Collect(area, objects);
        return objects;
    }

    /// The same into a list that the caller reuses, which is emptied first.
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

    /// Unlike `Rect::Overlaps`, touching counts: a root without a size must still be searched.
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
    /// None in a leaf; otherwise lower right, lower left, upper left and upper right.
    std::vector<QuadTree> cells;
};

} // namespace Nuvo
