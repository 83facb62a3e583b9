#pragma once

#include "engine/scene/component.h"
#include "foundation/debug/debug_menu_drivers.h"

namespace Engine {
class Text;
} // namespace Engine

namespace Nuvo {

/// A menu for developers, which only works in debug builds. It has several pages, and each page is created again
/// whenever it is shown. The menu's view is "Debug/Menu".
class DebugMenuManager : public Component {
public:
    static constexpr const char* MAIN_PAGE_TITLE = "Debug Menu";

    /// Sets the items of the main page.
    void RegisterDrivers(DebugMenuDrivers drivers);

    bool IsShown() const { return debugMenuPanel->IsActiveSelf(); }
    void ShowDebugMenu();
    /// Closes the menu. When it is shown again, it begins with the main page.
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
    /// The pages that were opened, each from the page before it. The last one is shown. If the list is empty, the main
    /// page is shown.
    std::vector<Ref<MenuDriver>> navigationStack;
};

} // namespace Nuvo
