#include "foundation/ui/ui_polygon.h"

namespace Nuvo {

void UIPolygon::AddRect(const Rect& rect) {
    paths.push_back(UIPath({rect.Min(), {rect.x, rect.YMax()}, rect.Max(), {rect.XMax(), rect.y}, rect.Min()}));
}

void UIPolygon::AddRectSoft(const Rect& rect, float offset) {
    // The path is an octagon: the corners of the rectangle are moved inwards, but not the middles of its sides.
    const Vector2 min = rect.Min() + Vector2::One() * offset;
    const Vector2 max = rect.Max() - Vector2::One() * offset;
    const Vector2 center = rect.Center();
    paths.push_back(UIPath({min,
                            {rect.x, center.y},
                            {min.x, max.y},
                            {center.x, rect.YMax()},
                            max,
                            {rect.XMax(), center.y},
                            {max.x, min.y},
                            {center.x, rect.y},
                            min}));
}

} // namespace Nuvo
