#pragma once

#include "ui/widgets/collections/collection_widget.h"
#include "ui/widgets/collections/tab_widget.h"

#include <map>

namespace Nuvo {

/// Shows each entry of a list as a tab with a page, of which only one is visible at a time. The entry names the
/// templates of its tab and its page, unless the view's XML already contains these. A page is loaded when it is first
/// shown.
class TabGroupWidget : public CollectionWidget {
public:
    void UpdateFromCollection() override;

    /// Shows the page at `index`, and loads it first if necessary. `callback` runs when this is done. It may never run,
    /// for example if another page is chosen while this one is loading.
    void OnToggleToPage(int index, Callback<> callback = nullptr);
    /// Shows a page that is already loaded and hides the others. Then calls the populator's callback
    /// `tabChangeMethodKey` with the index, if this page was not visible before or `isFreshLoad` is true.
    void SelectPage(int index, bool isFreshLoad = false);
    /// Returns the index of the page that was shown last, or -1 before the first page is shown.
    int VisiblePageIndex() const { return visiblePageIndex; }

    static void Describe(Fields<TabGroupWidget>& fields);
    static void Wire(TabGroupWidget& group);

    /// The index of the page that is shown first. If the widget data has a value under `startingPageIndexOverrideKey`,
    /// that is used instead.
    int startingPageIndex = 0;
    WidgetDataKey startingPageIndexOverrideKey;
    std::string tabPrefabKey = "tab_prefab";
    std::string tabPagePrefabKey = "tab_page_prefab";
    std::string tabChangeMethodKey;
    /// Whether `header` is hidden while there are fewer than two tabs.
    bool hidesLoneTab = false;
    Handle<SceneNode> header;
    Handle<SceneNode> pageContents;
    Handle<ToggleGroup> toggleGroup;

protected:
    void OnCreate() override;

private:
    /// Holds the tab of one entry, or the page of one entry.
    struct Slot {
        void DestroyWidget();
        /// Hides this tab or page if `value` is true, and shows it again if `value` is false. This is for a tab or page
        /// that is written in the XML, while the widget's list has no entry for it.
        void SetUnused(bool value);
        bool IsFromXml() const { return widget && loadedAddress.empty(); }

        Handle<Widget> widget;
        /// The address of the template from which this tab or page was created. Empty if the view's XML contains the
        /// tab or page itself.
        std::string loadedAddress;
        std::string loadingAddress;
        bool isUnused = false;
    };
    using Slots = std::map<int, Slot>;

    /// Returns the template address that the widget's entry at `index` has under `addressKey`. Returns an empty text if
    /// the entry has none.
    std::string AddressOf(int index, const std::string& addressKey) const;
    /// Makes the tab or page at `index` show its entry, and then calls `onDone`. If the entry names a template that
    /// isn't loaded yet, it is loaded first, and `onDone` is called even if this fails. `onDone` isn't called if there
    /// is nothing to show or load, or if an earlier call is still loading the template.
    template <class TabOrPage>
    void FillSlot(Slots& slots, int index, const std::string& addressKey, const Handle<SceneNode>& parent,
                  Callback<> onDone);
    void LoadTabPage(int index, Callback<> onDone);
    void LoadAndShowPage(int index, Callback<> callback);
    void UpdateTabs();
    void SetupTab(int index);
    void RemoveExcessTabsAndTabPages();

    std::vector<Handle<TabWidget>> tabList;
    std::vector<Handle<TabPageWidget>> tabPageList;
    Slots tabs;
    Slots tabPages;
    int tabCount = 0;
    int chosenPageIndex = -1;
    int visiblePageIndex = -1;
};

} // namespace Nuvo
