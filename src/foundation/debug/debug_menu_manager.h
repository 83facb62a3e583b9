#pragma once

#include "engine/scene/component.h"
#include "foundation/debug/debug_menu_drivers.h"

namespace Engine {
class Text;
} // namespace Engine

namespace Nuvo {

/// A panel with a tree of menus for developers, active only in debug builds. Every move through it
/// builds the page anew from the drivers. "Debug/Menu" is such a panel.
class DebugMenuManager : public Component {
public:
    static constexpr const char* MAIN_PAGE_TITLE = "Debug Menu";

    /// Replaces the items of the main page.
    void RegisterDrivers(DebugMenuDrivers drivers);

    bool IsShown() const { return debugMenuPanel->IsActiveSelf(); }
    void ShowDebugMenu();
    /// The next showing begins at the main page.
    void CloseDebugMenu();
    void LoadSubMenu(Ref<MenuDriver> subMenu);

    static void Describe(Fields<DebugMenuManager>& fields);

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    void GoBack();
    void PopulateDebugPanel();
    void ClearDebugPanel();

    Handle<SceneNode> debugMenuPanel;
    Handle<SceneNode> menuContainer;
    Handle<Text> panelHeader;
    Handle<SceneNode> backButton;

    Ref<MenuDriver> mainPage;
    /// The open sub-menus, of which the last is shown.
    std::vector<Ref<MenuDriver>> navigationStack;
};

} // namespace Nuvo
