#include "game/common/ui/widgets/tab_widget_data_helper.h"

namespace Pellory {

TabWidgetDataHelper::TabWidgetDataHelper(const std::string& title, const std::string& contentListKey,
                                         std::string contentListCountKey, const std::string& tabBadgeCountKey,
                                         const std::string& tabPrefabAddress, const std::string& tabPagePrefabAddress)
    : contentListCountKey(std::move(contentListCountKey)),
      tabBadgeCountKey(tabBadgeCountKey.empty() ? DEFAULT_BADGE_KEY : tabBadgeCountKey) {
    SetTabTitle(title);
    SetTabPrefabAddress(tabPrefabAddress);
    SetTabPagePrefabAddress(tabPagePrefabAddress);
    SetTabBadgeCount(0);
    widgetData["contents"] = tabContents;
    if (!contentListKey.empty())
        tabContents[contentListKey] = contentList;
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

void TabWidgetDataHelper::RefreshContentListCount() {
    if (!contentListCountKey.empty())
        tabContents[contentListCountKey] = contentList.Count();
}

} // namespace Pellory
