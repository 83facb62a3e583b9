#pragma once

#include "engine/scene/scene_node.h"
#include "runtime/callback.h"

namespace Engine {
class Dropdown;
} // namespace Engine

namespace Nuvo {

class DebugMenuManager;

/// Describes an item of the debug menu, such as a button.
class IDebugMenuItemDriver {
public:
    virtual ~IDebugMenuItemDriver() = default;

    /// Creates a node that shows the item.
    virtual Handle<SceneNode> GetMenuComponent(DebugMenuManager& manager) = 0;
};

using DebugMenuDrivers = std::vector<Ref<IDebugMenuItemDriver>>;

/// Describes a page of the debug menu. If a page is an item of another page, it appears there as a button that opens
/// it.
class MenuDriver : public Object, public IDebugMenuItemDriver {
public:
    explicit MenuDriver(std::string menuTitle) : menuTitle(std::move(menuTitle)) {}

    const std::string& MenuTitle() const { return menuTitle; }

    Handle<SceneNode> GetMenuComponent(DebugMenuManager& manager) final;
    /// Creates a node that shows this page of the debug menu.
    virtual Handle<SceneNode> GetPopulatedMenu(DebugMenuManager& manager) = 0;

private:
    std::string menuTitle;
};

/// A page that shows its items one below the other.
class GenericMenuDriver : public MenuDriver {
public:
    GenericMenuDriver(std::string menuName, DebugMenuDrivers content)
        : MenuDriver(std::move(menuName)), menuContentDrivers(std::move(content)) {}

    Handle<SceneNode> GetPopulatedMenu(DebugMenuManager& manager) override;

private:
    DebugMenuDrivers menuContentDrivers;
};

/// A row that shows its items side by side.
class HorizontalLayoutDriver : public Object, public IDebugMenuItemDriver {
public:
    explicit HorizontalLayoutDriver(DebugMenuDrivers driverList) : componentDriverList(std::move(driverList)) {}

    Handle<SceneNode> GetMenuComponent(DebugMenuManager& manager) override;

private:
    DebugMenuDrivers componentDriverList;
};

class ButtonDriver : public Object, public IDebugMenuItemDriver {
public:
    ButtonDriver(std::string label, Callback<> onClick)
        : componentLabel(std::move(label)), onClickFunction(std::move(onClick)) {}

    Handle<SceneNode> GetMenuComponent(DebugMenuManager& manager) override;

private:
    std::string componentLabel;
    Callback<> onClickFunction;
};

/// A dropdown with a button. Pressing the button passes the selected option to `onClick`.
class DropdownSelectionDriver : public Object, public IDebugMenuItemDriver {
public:
    DropdownSelectionDriver(std::string label, std::vector<std::string> options, Callback<void(std::string)> onClick)
        : componentLabel(std::move(label)), dropdownOptions(std::move(options)), onClickFunction(std::move(onClick)) {}

    Handle<SceneNode> GetMenuComponent(DebugMenuManager& manager) override;

private:
    std::string componentLabel;
    std::vector<std::string> dropdownOptions;
    Callback<void(std::string)> onClickFunction;
    /// The dropdown in the node that `GetMenuComponent` created last.
    Handle<Dropdown> dropdown;
};

} // namespace Nuvo
