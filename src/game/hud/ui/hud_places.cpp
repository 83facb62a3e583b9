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
    /// False during the first frames. No button gets a place then, because the unneeded buttons may not be hidden
    /// yet.
    bool canAssignPlaces = false;
    /// The button in each place, or null if the place is free.
    std::array<Handle<RectTransform>, 3> buttonsByPlace;
};

/// Returns false while the button is inactive, because the preferred width of the node around it is then 0.
bool IsShown(const Handle<RectTransform>& button) {
    return button && LayoutRebuilder::CachedSizesOf(*button, /*axis=*/0).preferred > 0;
}

} // namespace

void HudPlaces::OnStart() {
    const auto assignPlacesAfterTwoFrames = [](Handle<HudPlaces> self) -> Routine {
        // Gives the widgets two frames to hide the buttons that aren't needed.
        co_await NextFrame();
        co_await NextFrame();
        self->canAssignPlaces = true;
        self->SetLayoutDirty();
    };
    StartRoutine(assignPlacesAfterTwoFrames(this));
}

LayoutSizes HudPlaces::Measure(int) {
    return {};
}

void HudPlaces::Arrange(int axis) {
    if (axis == 0)
        AssignPlaces();
    // The buttons are squares, and the first place is on the right.
    const float buttonSize = InnerSize(/*axis=*/1);
    for (const Ref<RectTransform>& button : ChildrenToPlace()) {
        const auto place = std::find(buttonsByPlace.begin(), buttonsByPlace.end(), button);
        const auto placesToTheRight = static_cast<float>(place - buttonsByPlace.begin());
        const float left = InnerSize(/*axis=*/0) - buttonSize - placesToTheRight * (buttonSize + spacing);
        Place(*button, axis, axis == 0 ? left : 0, buttonSize);
        // A scale of 0 hides a button that has found no place.
        button->Node().SetLocalScale(place == buttonsByPlace.end() ? Vector3::Zero() : Vector3::One());
    }
}

void HudPlaces::AssignPlaces() {
    for (Handle<RectTransform>& button : buttonsByPlace) {
        if (!IsShown(button))
            button = nullptr;
    }
    // In the first frames, the unneeded buttons may not be hidden yet.
    if (!canAssignPlaces)
        return;
    size_t index = 0;
    for (const Ref<RectTransform>& button : ChildrenToPlace()) {
        // If possible, a button always appears at the same place.
        const auto preferredPlace = buttonsByPlace.begin() + index % buttonsByPlace.size();
        ++index;
        const bool hasPlace = std::find(buttonsByPlace.begin(), buttonsByPlace.end(), button) != buttonsByPlace.end();
        if (hasPlace || !IsShown(button))
            continue;
        const bool isPreferredPlaceFree = !*preferredPlace;
        const auto freePlace =
            isPreferredPlaceFree ? preferredPlace : std::find(buttonsByPlace.begin(), buttonsByPlace.end(), nullptr);
        if (freePlace != buttonsByPlace.end())
            *freePlace = button;
    }
}

void HudPlaces::Describe(Fields<HudPlaces>& fields) {
    fields.Inherit<LayoutGroup>().Add("spacing", &HudPlaces::spacing);
}

const Registration hudPlaces([](TypeRegistry& types) { types.Add<HudPlaces>(); });

} // namespace Pellory
