#include "game/hud/ui/hud_places.h"

#include "engine/layout/layout_rebuilder.h"
#include "runtime/fields.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Each button stands in a node of its own, which has no width while the button is hidden.
bool IsShown(const Handle<RectTransform>& entry) {
    return entry && LayoutRebuilder::CachedSizesOf(*entry, 0).preferred > 0;
}

} // namespace

LayoutSizes HudPlaces::Measure(int) {
    return {};
}

void HudPlaces::Arrange(int axis) {
    if (axis == 0)
        AssignPlaces();
    const float size = PlaceSize(), step = size + spacing;
    for (const Ref<RectTransform>& entry : PlacedChildren()) {
        const auto place = std::find(places.begin(), places.end(), entry);
        const auto fromRight = static_cast<float>(place == places.end() ? -2 : place - places.begin());
        Place(*entry, axis, axis == 0 ? InnerSize(0) - size - fromRight * step : 0, size);
    }
}

void HudPlaces::AssignPlaces() {
    for (Handle<RectTransform>& place : places) {
        if (!IsShown(place))
            place = nullptr;
    }
    for (const Ref<RectTransform>& entry : PlacedChildren()) {
        const auto free = std::find(places.begin(), places.end(), nullptr);
        if (free != places.end() && IsShown(entry) && std::find(places.begin(), places.end(), entry) == places.end())
            *free = entry;
    }
}

void HudPlaces::Describe(Fields<HudPlaces>& fields) {
    fields.Inherit<LayoutGroup>().Add("spacing", &HudPlaces::spacing);
}

} // namespace Pellory
