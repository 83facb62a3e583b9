#include "engine/layout/rect_offset.h"

#include "engine/math/short_form.h"

namespace Engine {
namespace {

void ReadSides(const Value& data, RectOffset& target, ReadContext& context) {
    // Two numbers with a space between them are the horizontal and the vertical distances.
    if (data.IsText() && Split(data.ToString(), " ", SplitOptions::RemoveEmpty).size() == 2) {
        const auto pair = FromValue<Vector2>(data, context);
        target = {pair.x, pair.x, pair.y, pair.y};
    } else {
        // This reads all other forms, such as four numbers, or a single number for all sides.
        ReadShortForm(data, target, context);
    }
}

} // namespace

void RectOffset::Describe(Fields<RectOffset>& fields) {
    fields.Add("left", &RectOffset::left)
        .Add("right", &RectOffset::right)
        .Add("top", &RectOffset::top)
        .Add("bottom", &RectOffset::bottom)
        .ReadWith(ReadSides);
}

} // namespace Engine
