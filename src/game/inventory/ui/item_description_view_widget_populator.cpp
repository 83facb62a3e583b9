/*
 * Passes an item's name and description to a popup: `BuildArgs` packs them into a list, and
 * `RuntimeSetup` copies them from there into the widget data.
 */
#include "engine/data/type_registry.h"
#include "game/common/ui/view_widget_populator.h"
namespace Pellory {
namespace {

/// A small popup with an item's name and description.
class ItemDescriptionViewWidgetPopulator final : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(const std::string& name, const std::string& description) { return {name, description}; }

protected:
    void RuntimeSetup(const ListRef& args) override;
};

} // namespace

void ItemDescriptionViewWidgetPopulator::RuntimeSetup(const ListRef& args) {
    Value name;
    Value description;
    // The order must match `BuildArgs`. Both arguments are strings, so the compiler wouldn't
    // notice if they were swapped.
    ReadArguments(args, name, description);
    widgetData["name_item"] = name;
    widgetData["text_item_description"] = description;
}

const Registration itemDescriptionViewWidgetPopulator([](TypeRegistry& types) {
    types.Add<ItemDescriptionViewWidgetPopulator>();
});

} // namespace Pellory
