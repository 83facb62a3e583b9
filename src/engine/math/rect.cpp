/*
 * Computes overlaps from corner points, and connects rectangles to text output and to data files.
 */
#include "engine/math/rect.h"

#include "engine/math/short_form.h"
#include "runtime/format.h"

namespace Engine {

Rect Rect::Intersection(const Rect& other) const {
    const Vector2 min = Vector2::Max(Min(), other.Min());
    // The outer Max prevents a negative size: for x ranges 0 to 2 and 5 to 6, the end 2 is raised
    // to 5, so the width is 0.
    return FromMinMax(min, Vector2::Max(min, Vector2::Min(Max(), other.Max())));
}

std::string Rect::ToString() const {
    return Format("(x:{0:F2}, y:{1:F2}, width:{2:F2}, height:{3:F2})", x, y, width, height);
}

void Rect::Describe(Fields<Rect>& fields) {
    fields.Add("x", &Rect::x).Add("y", &Rect::y).Add("width", &Rect::width).Add("height", &Rect::height);
    fields.ReadWith(ReadShortForm);
}

} // namespace Engine
