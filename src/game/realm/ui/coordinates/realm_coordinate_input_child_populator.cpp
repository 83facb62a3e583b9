/*
 * Keeps a coordinate that starts as the parent's placeholder and follows what the player types
 * into the two fields. Each change is written to "go_to_coordinate_args", so the arguments are
 * ready before the player presses a button. A different placeholder from the parent replaces both
 * numbers.
 */
#include "game/realm/ui/coordinates/realm_coordinate_input_child_populator.h"

#include "engine/data/type_registry.h"
#include "runtime/text.h"

namespace Pellory {
namespace {

// With a fallback of 12, the text " 34 " gives 34, and an empty text gives 12.
int ParseOr(const std::string& text, int fallback) {
    return TryParse<int>(Trim(text)).value_or(fallback);
}

} // namespace

void RealmCoordinateInputChildPopulator::OnBaseDictionaryChangeFromParent(const DictionaryRef& parentData) {
    if (!useDesignerData) {
        const auto placeholder = parentData.Get(POPULATOR_DATA_KEY).AsOrDefault<std::optional<RealmCoordinate>>();
        // The parent view writes the placeholder into its widget data, and passes it again whenever other data changes.
        // This must not replace what the player has typed.
        if (placeholder && placeholder != placeholderCoordinate) {
            placeholderCoordinate = placeholder;
            inputCoordinate = *placeholder;
            widgetData["placeholder_x"] = placeholder->x;
            widgetData["placeholder_y"] = placeholder->y;
        }
        // Stands outside the condition above, so the arguments exist even if the parent has passed
        // no placeholder.
        UpdateGoToArguments();
    }
    ChildWidgetPopulator::OnBaseDictionaryChangeFromParent(parentData);
}

void RealmCoordinateInputChildPopulator::RuntimeInitialize() {
    AddCallback("on_input_x_value_changed", &RealmCoordinateInputChildPopulator::OnXChanged);
    AddCallback("on_input_y_value_changed", &RealmCoordinateInputChildPopulator::OnYChanged);
}

void RealmCoordinateInputChildPopulator::OnXChanged(const std::string& text) {
    // Falls back to the placeholder and not to the last number typed, so clearing the field brings
    // back the number that the placeholder shows. The other axis keeps its value.
    inputCoordinate.x = ParseOr(text, placeholderCoordinate.value_or(RealmCoordinate()).x);
    UpdateGoToArguments();
}

void RealmCoordinateInputChildPopulator::OnYChanged(const std::string& text) {
    inputCoordinate.y = ParseOr(text, placeholderCoordinate.value_or(RealmCoordinate()).y);
    UpdateGoToArguments();
}

void RealmCoordinateInputChildPopulator::UpdateGoToArguments() {
    widgetData["go_to_coordinate_args"] = ListRef{inputCoordinate};
    SetDirty();
}

const Registration realmCoordinateInputChildPopulator([](TypeRegistry& types) {
    types.Add<RealmCoordinateInputChildPopulator>();
});

} // namespace Pellory
