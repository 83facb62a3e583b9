#pragma once

#include "engine/scene/scene_node.h"
#include "runtime/callback.h"

namespace Engine {
class Dropdown;
} // namespace Engine

namespace Nuvo {

class DebugMenuManager;

/// Describes an item of the debug menu.
class IDebugMenuItemDriver {
public:
    virtual ~IDebugMenuItemDriver() = default;

    /// A new node that shows the item.
    virtual Handle<SceneNode> GetMenuComponent(DebugMenuManager& manager) = 0;
};

using DebugMenuDrivers = std::vector<Ref<IDebugMenuItemDriver>>;

/// A page. As an item it is the button that opens it.
class MenuDriver : public Object, public IDebugMenuItemDriver {
public:
    explicit MenuDriver(std::string menuTitle) : menuTitle(std::move(menuTitle)) {}

    const std::string& MenuTitle() const { return menuTitle; }

    Handle<SceneNode> GetMenuComponent(DebugMenuManager& manager) final;
    /// A new node that shows the page.
    virtual Handle<SceneNode> GetPopulatedMenu(DebugMenuManager& manager) = 0;

private:
    std::string menuTitle;
};

/// A page of items, one beneath another.
class GenericMenuDriver : public MenuDriver {
public:
    GenericMenuDriver(std::string menuName, DebugMenuDrivers content)
        : MenuDriver(std::move(menuName)), menuContentDrivers(std::move(content)) {}

    Handle<SceneNode> GetPopulatedMenu(DebugMenuManager& manager) override;

private:
    DebugMenuDrivers menuContentDrivers;
};

/// Items side by side.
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

/// A choice, with a button that hands the chosen text over.
class DropdownSelectionDriver : public Object, public IDebugMenuItemDriver {
public:
    DropdownSelectionDriver(std::string label, std::vector<std::string> options, Callback<void(std::string)> onClick)
        : componentLabel(std::move(label)), dropdownOptions(std::move(options)), onClickFunction(std::move(onClick)) {}

    Handle<SceneNode> GetMenuComponent(DebugMenuManager& manager) override;

private:
    std::string componentLabel;
    std::vector<std::string> dropdownOptions;
    Callback<void(std::string)> onClickFunction;
    /// Of the item made last.
    Handle<Dropdown> dropdown;
};

} // namespace Nuvo
