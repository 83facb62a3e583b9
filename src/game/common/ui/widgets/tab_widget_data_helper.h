#pragma once

#include "runtime/value.h"

namespace Pellory {

/// The optional parts of a tab.
struct TabOptions {
    /// The address of the template of the page that belongs to the tab. Empty if the view's own XML contains the page.
    std::string pageAddress = {};
    /// The address of the tab's template. The default is "Kit/Tab" if `pageAddress` is set.
    std::string tabAddress = {};
    /// The key in `contents` under which the page finds its list. `countKey` is the key for the length of this list.
    std::string listKey = {};
    std::string countKey = {};
    std::string badgeKey = "tab_badge_count";
    /// The widget data of the page. It is written under the tab's key "contents".
    DictionaryRef contents = {};
};

/// Creates the widget data of one tab:
///
///     tabs.Add(TabWidgetDataHelper(title, {.pageAddress = page, .contents = data}).GetWidgetData());
///
/// Later changes to this object also change the widget data. The populator then only has to call `SetDirty`.
class TabWidgetDataHelper : public Object {
public:
    explicit TabWidgetDataHelper(const std::string& title, const TabOptions& options = {});

    const DictionaryRef& GetWidgetData() const { return widgetData; }

    std::string TabTitle() const { return widgetData.Get("tab_title").AsOrDefault<std::string>(); }
    void SetTabTitle(const std::string& title) { widgetData["tab_title"] = title; }
    std::string TabPrefabAddress() const { return widgetData.Get("tab_prefab").AsOrDefault<std::string>(); }
    void SetTabPrefabAddress(const std::string& address) { widgetData["tab_prefab"] = address; }
    std::string TabPagePrefabAddress() const { return widgetData.Get("tab_page_prefab").AsOrDefault<std::string>(); }
    void SetTabPagePrefabAddress(const std::string& address) { widgetData["tab_page_prefab"] = address; }
    int TabBadgeCount() const { return widgetData.At(tabBadgeCountKey).As<int>(); }
    void SetTabBadgeCount(int count) { widgetData[tabBadgeCountKey] = count; }

    void ClearContentList();
    void AddContentListItem(Value item);
    void RefreshContentListCount();
    /// Adds a value to the widget data of the page. Throws `ArgumentError` if the key already exists.
    void AddTabContentsData(std::string_view key, Value value) { tabContents.Add(key, std::move(value)); }

protected:
    DictionaryRef widgetData;

private:
    DictionaryRef tabContents;
    ListRef contentList;
    std::string contentListCountKey;
    std::string tabBadgeCountKey;
};

/// A tab in the list of marches. `TabShouldFocus` says whether the list should open with this tab.
class MarchTabWidgetDataHelper : public TabWidgetDataHelper {
public:
    static constexpr const char* FOCUS_KEY = "should_focus";

    using TabWidgetDataHelper::TabWidgetDataHelper;

    bool TabShouldFocus() const { return widgetData.Get(FOCUS_KEY).AsOr(false); }
    void SetTabShouldFocus(bool shouldFocus) { widgetData[FOCUS_KEY] = shouldFocus; }
};

} // namespace Pellory
