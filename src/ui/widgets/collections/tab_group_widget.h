#pragma once

#include "ui/widgets/collections/collection_widget.h"
#include "ui/widgets/collections/tab_widget.h"

#include <map>

namespace Nuvo {

/// Shows a list as tabs and pages, of which one is visible. Each entry names the templates of its tab
/// and its page, unless data has put them under `header` and `pageContents` already. A page loads
/// when it is first chosen; the one before stays until then.
class TabGroupWidget : public CollectionWidget {
public:
    void UpdateFromCollection() override;

    /// What a tab does when it is chosen. `callback` runs once the page shows.
    void OnToggleToPage(int index, Callback<> callback = nullptr);
    /// Tells the populator the index when it has changed, or with `isFreshLoad` anyway.
    void SelectPage(int index, bool isFreshLoad = false);
    /// -1 before the first.
    int VisiblePageIndex() const { return visiblePageIndex; }

    static void Describe(Fields<TabGroupWidget>& fields);
    static void Wire(TabGroupWidget& group);

    /// These two decide only the first page.
    int startingPageIndex = 0;
    WidgetDataKey startingPageIndexOverrideKey;
    std::string tabPrefabKey = "tab_prefab";
    std::string tabPagePrefabKey = "tab_page_prefab";
    std::string tabChangeMethodKey;
    /// Whether `header` is only there when there is something to choose.
    bool hidesLoneTab = false;
    Handle<SceneNode> header;
    Handle<SceneNode> pageContents;
    Handle<ToggleGroup> toggleGroup;

protected:
    void OnCreate() override;

private:
    /// The tab, or the page, of one entry.
    struct Slot {
        void Clear();
        /// For one that data has placed: whether it is hidden until there is an entry for it.
        void SetWaiting(bool value);

        Handle<Widget> widget;
        /// Empty for one that data has placed.
        std::string loadedAddress;
        std::string loadingAddress;
        bool isWaiting = false;
    };
    using Slots = std::map<int, Slot>;

    /// Empty when the entry names none.
    std::string AddressOf(int index, const std::string& addressKey) const;
    /// Gives the slot what its entry names, bound to that entry. `onDone` does not run when there is
    /// nothing to load or the same load is under way, and finds the slot empty when the load failed.
    template <class T>
    void Fill(Slots& slots, int index, const std::string& addressKey, const Handle<SceneNode>& parent,
              Callback<> onDone);
    void GetTabPage(int index, Callback<> onDone);
    void UpdatePage(int index, Callback<> callback);
    void UpdateTabs();
    void SetupTab(int index);
    void RemoveExcessTabsAndTabPages();

    std::vector<Handle<TabWidget>> tabList;
    std::vector<Handle<TabPageWidget>> tabPageList;
    Slots tabs;
    Slots tabPages;
    int tabCount = 0;
    int targetPageIndex = -1;
    int visiblePageIndex = -1;
};

} // namespace Nuvo
