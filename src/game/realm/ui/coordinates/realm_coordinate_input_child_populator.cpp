#include "game/realm/ui/coordinates/realm_coordinate_input_child_populator.h"

#include "runtime/text.h"

namespace Pellory {
namespace {

using Self = RealmCoordinateInputChildPopulator;

int Parse(const std::string& text, int fallback) {
    return TryParse<int>(Trim(text)).value_or(fallback);
}

} // namespace

void Self::OnBaseDictionaryChangeFromParent(const ValueDictionary& dictionary) {
    if (!useDesignerData) {
        const auto placeholder = dictionary.Get(POPULATOR_DATA_KEY).AsOr<std::optional<RealmCoordinate>>();
        // The parent hands over the same one whenever anything else changes, which must not undo what was typed.
        if (placeholder && placeholder != placeholderCoordinate) {
            placeholderCoordinate = placeholder;
            inputCoordinate = *placeholder;
            widgetData["placeholder_x"] = placeholder->x;
            widgetData["placeholder_y"] = placeholder->y;
        }
        WriteInput();
    }
    ChildWidgetPopulator::OnBaseDictionaryChangeFromParent(dictionary);
}

void Self::RuntimeInitialize() {
    AddCallback("on_input_x_value_changed", &Self::OnXChanged);
    AddCallback("on_input_y_value_changed", &Self::OnYChanged);
}

void Self::OnXChanged(const std::string& text) {
    inputCoordinate.x = Parse(text, placeholderCoordinate.value_or(RealmCoordinate()).x);
    WriteInput();
}

void Self::OnYChanged(const std::string& text) {
    inputCoordinate.y = Parse(text, placeholderCoordinate.value_or(RealmCoordinate()).y);
    WriteInput();
}

void Self::WriteInput() {
    widgetData["go_to_coordinate_args"] = ValueList{inputCoordinate};
    SetDirty();
}

} // namespace Pellory
