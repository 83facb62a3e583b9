/*
 * Shows one page of a debug menu at a time and rebuilds its nodes whenever the page changes.
 * Opening a submenu pushes it onto a stack and going back pops it. Both then run the same rebuild,
 * which shows the top of the stack or, if that is empty, the main page. The main page has to be
 * registered first, since without it the panel stays empty even if the stack has pages.
 */
#include "foundation/debug/debug_menu_manager.h"

#include "engine/controls/button.h"
#include "engine/render/screen.h"
#include "engine/text/text.h"
#include "foundation/ui/component_extension.h"
#include "platform/build_info.h"
#include "runtime/fields.h"

namespace Nuvo {

void DebugMenuManager::RegisterDrivers(DebugMenuDrivers drivers) {
    // This neither clears the stack nor rebuilds an open panel, so the new items appear the next
    // time the main page is built.
    mainPage = New<GenericMenuDriver>(MAIN_PAGE_TITLE, std::move(drivers));
}

void DebugMenuManager::ShowDebugMenu() {
    PopulateDebugPanel();
    debugMenuPanel->SetActive(true);
}

void DebugMenuManager::CloseDebugMenu() {
    ClearDebugPanel();
    navigationStack.clear();
    debugMenuPanel->SetActive(false);
}

void DebugMenuManager::LoadSubMenu(Ref<MenuDriver> subMenu) {
    navigationStack.push_back(std::move(subMenu));
    PopulateDebugPanel();
}

void DebugMenuManager::OnCreate() {
    if (IsDebugBuild())
        Node().SurviveSceneLoads();
}

void DebugMenuManager::OnStart() {
    Node().SetActive(IsDebugBuild());
    if (!IsDebugBuild())
        return;
    backButton->GetComponent<Button>()->onClick.Add({this, &DebugMenuManager::GoBack});
    // On a device with a gesture bar, the panel is moved down.
    const float bottomInset = Screen::SafeArea().y;
    // Only half of the inset is used: an inset of 60 moves the panel down by 30.
    debugMenuPanel->GetComponent<RectTransform>()->SetAnchoredPosition({0, -bottomInset / 2});
    debugMenuPanel->SetActive(false);
}

void DebugMenuManager::GoBack() {
    // Calling `pop_back` on an empty vector is undefined behaviour, so on the main page this only
    // rebuilds the page.
    if (!navigationStack.empty())
        navigationStack.pop_back();
    PopulateDebugPanel();
}

void DebugMenuManager::PopulateDebugPanel() {
    ClearDebugPanel();
    if (!mainPage) {
        Console::LogWarning("No debug drivers are registered to the debug menu!");
        return;
    }
    backButton->SetActive(!navigationStack.empty());
    const Ref<MenuDriver> page = navigationStack.empty() ? mainPage : navigationStack.back();
    panelHeader->SetText(page->MenuTitle());
    page->GetPopulatedMenu(*this)->SetParent(menuContainer, Keep::Local);
}

void DebugMenuManager::ClearDebugPanel() {
    BehaviourExtension::DestroyChildren(*menuContainer);
}

void DebugMenuManager::Describe(Fields<DebugMenuManager>& fields) {
    fields.Add("panel", &DebugMenuManager::debugMenuPanel)
        .Add("container", &DebugMenuManager::menuContainer)
        .Add("header", &DebugMenuManager::panelHeader)
        .Add("back", &DebugMenuManager::backButton);
}

} // namespace Nuvo
