/*
 * Turns debug menu drivers into scene nodes. A group instantiates its own asset and then asks each
 * of its drivers for a node to put under it, so nested layouts are built recursively. A submenu
 * contributes only a button here, which hands the menu to the manager when clicked.
 */
#include "foundation/debug/debug_menu_drivers.h"

#include "engine/assets/assets.h"
#include "engine/controls/button.h"
#include "engine/controls/dropdown.h"
#include "engine/text/text.h"
#include "foundation/debug/debug_menu_manager.h"

namespace Nuvo {
namespace {

Handle<SceneNode> CreateItem(std::string_view address, const std::string& label, Callback<> onClick) {
    const Handle<SceneNode> item = Assets::Instantiate(address);
    // The asset needs a `Text` and a `Button` in its hierarchy, as both are used directly.
    item->GetComponentInChildren<Text>()->SetText(label);
    item->GetComponentInChildren<Button>()->onClick.Add(std::move(onClick));
    return item;
}

Handle<SceneNode> CreateGroup(std::string_view address, const DebugMenuDrivers& drivers, DebugMenuManager& manager) {
    const Handle<SceneNode> group = Assets::Instantiate(address);
    for (const Ref<IDebugMenuItemDriver>& driver : drivers)
        driver->GetMenuComponent(manager)->SetParent(group, Keep::Local);
    return group;
}

} // namespace

Handle<SceneNode> MenuDriver::GetMenuComponent(DebugMenuManager& manager) {
    // The `Ref` keeps this driver alive for as long as the callback exists.
    const auto open = [&manager, menu = Ref<MenuDriver>(this)] { manager.LoadSubMenu(menu); };
    return CreateItem("DebugMenuNavigationButtonComponent", menuTitle, {&manager, open});
}

Handle<SceneNode> GenericMenuDriver::GetPopulatedMenu(DebugMenuManager& manager) {
    return CreateGroup("DebugMenuGenericMenuComponent", menuContentDrivers, manager);
}

Handle<SceneNode> HorizontalLayoutDriver::GetMenuComponent(DebugMenuManager& manager) {
    return CreateGroup("DebugMenuHorizontalLayoutComponent", componentDriverList, manager);
}

Handle<SceneNode> ButtonDriver::GetMenuComponent(DebugMenuManager&) {
    return CreateItem("DebugMenuButtonComponent", componentLabel, {this, [this] { onClickFunction(); }});
}

Handle<SceneNode> DropdownSelectionDriver::GetMenuComponent(DebugMenuManager&) {
    // Runs on a click, so it can read `dropdown`, which is set only after the item is created. The
    // selected index is looked up in `dropdownOptions`, so the control must list the same options
    // in the same order.
    const auto confirm = [this] { onClickFunction(dropdownOptions.at(dropdown->GetValue())); };
    const Handle<SceneNode> item = CreateItem("DebugMenuDropdownComponent", componentLabel, {this, confirm});
    dropdown = item->GetComponentInChildren<Dropdown>();
    dropdown->AddOptions(dropdownOptions);
    return item;
}

} // namespace Nuvo
