#pragma once

#include "runtime/value.h"

namespace Pellory {

/// What a tab may have besides its title.
struct TabOptions {
    /// The page's template. Without one, the view holds the tab and its page.
    std::string pageAddress = {};
    /// The tab's own; by default the kit's.
    std::string tabAddress = {};
    /// Where the page's list and its length go in its contents.
    std::string listKey = {};
    std::string countKey = {};
    std::string badgeKey = "tab_badge_count";
    /// What the page reads, as "contents".
    ValueDictionary contents = {};
};

/// Builds one entry of a tab group:
///
///     tabs.Add(TabWidgetDataHelper(title, {.pageAddress = page, .contents = data}).GetWidgetData());
///
/// The entry stays live: a later change needs only the populator's `SetDirty`.
class TabWidgetDataHelper : public Object {
public:
    explicit TabWidgetDataHelper(const std::string& title, const TabOptions& options = {});

    const ValueDictionary& GetWidgetData() const { return widgetData; }

    std::string TabTitle() const { return widgetData.Get("tab_title").AsOr<std::string>(); }
    void SetTabTitle(const std::string& title) { widgetData["tab_title"] = title; }
    std::string TabPrefabAddress() const { return widgetData.Get("tab_prefab").AsOr<std::string>(); }
    void SetTabPrefabAddress(const std::string& address) { widgetData["tab_prefab"] = address; }
    std::string TabPagePrefabAddress() const { return widgetData.Get("tab_page_prefab").AsOr<std::string>(); }
    void SetTabPagePrefabAddress(const std::string& address) { widgetData["tab_page_prefab"] = address; }
    int TabBadgeCount() const { return widgetData.At(tabBadgeCountKey).As<int>(); }
    void SetTabBadgeCount(int count) { widgetData[tabBadgeCountKey] = count; }

    void ClearContentList();
    void AddContentListItem(Value item);
    void RefreshContentListCount();
    /// Throws `ArgumentError` when the contents have that key.
    void AddTabContentsData(std::string_view key, Value value) { tabContents.Add(key, std::move(value)); }

protected:
    ValueDictionary widgetData;

private:
    ValueDictionary tabContents;
    ValueList contentList;
    std::string contentListCountKey;
    std::string tabBadgeCountKey;
};

/// A tab that can ask to be selected.
class MarchTabWidgetDataHelper : public TabWidgetDataHelper {
public:
    static constexpr const char* FOCUS_KEY = "should_focus";

    using TabWidgetDataHelper::TabWidgetDataHelper;

    bool TabShouldFocus() const { return widgetData.Get(FOCUS_KEY).AsOr(false); }
    void SetTabShouldFocus(bool shouldFocus) { widgetData[FOCUS_KEY] = shouldFocus; }
};

} // namespace Pellory
