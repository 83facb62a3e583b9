/*
 * Builds the widget data of a popup as a dictionary, reads such a dictionary from the view's first
 * argument, and copies it into the widget data when populating starts.
 */
#include "game/common/ui/popup_populator.h"

namespace Pellory {
namespace {

Value NullIfEmpty(const std::string& text) {
    return text.empty() ? Value() : Value(text);
}

} // namespace

DictionaryRef PopupPopulator::BuildWidgetData(const std::string& title, const std::string& message,
                                              const std::string& buttonText, const PopupExtras& extras) {
    // The button text skips `NullIfEmpty`, so an empty one stays an empty text.
    return {{"title", NullIfEmpty(title)},
            {"message", NullIfEmpty(message)},
            {"btn_text", buttonText},
            {"extra_message", NullIfEmpty(extras.extraMessage)},
            {"image", NullIfEmpty(extras.imageAsset)},
            {"image_description", NullIfEmpty(extras.imageDescription)}};
}

void PopupPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, Optional(widgetDataArgs));
}

void PopupPopulator::StartRuntimePopulating() {
    // Merges key by key, so entries that the arguments don't contain stay.
    for (const auto& [key, value] : widgetDataArgs)
        widgetData.Set(key, value);
    SetDirty();
}

} // namespace Pellory
