/*
 * Builds the dictionary that describes one tab and keeps its list and count up to date. The
 * constructor links the page's contents into the tab's data, and the list into the contents if it
 * has a key. Later items therefore show up without linking anything again.
 */
#include "game/common/ui/widgets/tab_widget_data_helper.h"

namespace Pellory {

TabWidgetDataHelper::TabWidgetDataHelper(const std::string& title, const TabOptions& options)
    : tabContents(options.contents), contentListCountKey(options.countKey), tabBadgeCountKey(options.badgeKey) {
    SetTabTitle(title);
    // Without any address, the XML of the view contains the page and the tab.
    const bool usesStandardTab = options.tabAddress.empty() && !options.pageAddress.empty();
    SetTabPrefabAddress(usesStandardTab ? "Kit/Tab" : options.tabAddress);
    SetTabPagePrefabAddress(options.pageAddress);
    SetTabBadgeCount(0);
    widgetData["contents"] = tabContents;
    if (!options.listKey.empty())
        tabContents[options.listKey] = contentList;
    RefreshContentListCount();
}

void TabWidgetDataHelper::ClearContentList() {
    contentList.Clear();
    RefreshContentListCount();
}

void TabWidgetDataHelper::AddContentListItem(Value item) {
    contentList.Add(std::move(item));
    RefreshContentListCount();
}

// The count is stored as a plain number that doesn't follow the list, so each change to the list
// has to end with this call.
void TabWidgetDataHelper::RefreshContentListCount() {
    if (!contentListCountKey.empty())
        tabContents[contentListCountKey] = contentList.Count();
}

} // namespace Pellory
