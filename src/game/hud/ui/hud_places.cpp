#include "engine/data/type_registry.h"
#include "engine/layout/layout_group.h"
#include "engine/layout/layout_rebuilder.h"
#include "runtime/fields.h"

#include <algorithm>
#include <array>

namespace Pellory {
namespace {

/// Arranges buttons that appear and disappear in a few square places, which are numbered from the right. A button keeps
/// its place until it is hidden, so that it doesn't move while the player is about to tap it. A button that finds no
/// free place is invisible.
class HudPlaces final : public LayoutGroup {
public:
    LayoutSizes Measure(int axis) override;
    void Arrange(int axis) override;

    static void Describe(Fields<HudPlaces>& fields);

protected:
    void OnStart() override;

private:
    void AssignPlaces();

    float spacing = 8;
    /// False during the first frames. No button gets a place then, because the widget data hasn't hidden the unneeded
    /// buttons yet.
    bool isOpen = false;
    /// The button in each place, or null if the place is free.
    std::array<Handle<RectTransform>, 3> places;
};

/// Whether the button in the node `entry` is shown. While it is hidden, the node has no width.
bool IsShown(const Handle<RectTransform>& entry) {
    return entry && LayoutRebuilder::CachedSizesOf(*entry, 0).preferred > 0;
}

} // namespace

void HudPlaces::OnStart() {
    const auto openSoon = [](Handle<HudPlaces> self) -> Routine {
        co_await NextFrame();
        co_await NextFrame();
        self->isOpen = true;
        self->SetLayoutDirty();
    };
    StartRoutine(openSoon(this));
}

LayoutSizes HudPlaces::Measure(int) {
    return {};
}

void HudPlaces::Arrange(int axis) {
    if (axis == 0)
        AssignPlaces();
    const float size = InnerSize(1);
    for (const Ref<RectTransform>& entry : PlacedChildren()) {
        const auto place = std::find(places.begin(), places.end(), entry);
        const auto fromRight = static_cast<float>(place - places.begin());
        Place(*entry, axis, axis == 0 ? InnerSize(0) - size - fromRight * (size + spacing) : 0, size);
        entry->Node().SetLocalScale(place == places.end() ? Vector3() : Vector3::One());
    }
}

void HudPlaces::AssignPlaces() {
    for (Handle<RectTransform>& place : places) {
        if (!IsShown(place))
            place = nullptr;
    }
    for (size_t index = 0; const Ref<RectTransform>& entry : PlacedChildren()) {
        auto place = places.begin() + index++ % places.size();
        if (*place)
            place = std::find(places.begin(), places.end(), nullptr);
        if (isOpen && place != places.end() && IsShown(entry) &&
            std::find(places.begin(), places.end(), entry) == places.end())
            *place = entry;
    }
}

void HudPlaces::Describe(Fields<HudPlaces>& fields) {
    fields.Inherit<LayoutGroup>().Add("spacing", &HudPlaces::spacing);
}

const Registration hudPlaces([](TypeRegistry& types) { types.Add<HudPlaces>(); });

} // namespace Pellory
