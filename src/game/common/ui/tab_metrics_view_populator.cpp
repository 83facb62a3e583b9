/*
 * Reports a screen to the metrics when the player changes tabs. The callback leads through
 * `OnTabChanged` to `LogViewPresent`, which takes the name from `tabData`. The tabs must therefore
 * be set before the first change.
 */
#include "game/common/ui/tab_metrics_view_populator.h"

#include "app/metrics/shared_metrics_manager.h"
#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "runtime/fields.h"

namespace Pellory {

void TabMetricsViewPopulator::Describe(Fields<TabMetricsViewPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>()
        .Add("defaultViewLoggingDisabled", &TabMetricsViewPopulator::defaultViewLoggingDisabled)
        .Add("tabLoggingDisabled", &TabMetricsViewPopulator::tabLoggingDisabled);
}

void TabMetricsViewPopulator::SetTabs(const ListRef& tabs) {
    widgetData["tabs"] = tabs;
    UpdateTabData(tabs);
}

void TabMetricsViewPopulator::RuntimeInitialize() {
    AddCallback("on_tab_changed", &TabMetricsViewPopulator::OnTabChanged);
}

void TabMetricsViewPopulator::OnTabChanged(int selectedIndex) {
    // The index starts at -1, so the first tab, 0, is reported too. While logging is disabled the
    // index isn't stored, so the current tab can still be reported later.
    if (tabLoggingDisabled || selectedIndex == currentTabIndex)
        return;
    currentTabIndex = selectedIndex;
    LogViewPresent(selectedIndex);
}

void TabMetricsViewPopulator::LogViewPresent() {
    if (!defaultViewLoggingDisabled)
        ViewWidgetPopulator::LogViewPresent();
}

void TabMetricsViewPopulator::LogViewPresent(int selectedIndex) {
    const std::string& address = GetViewController()->viewAddress;
    const std::optional<std::string> tabName = GetTabName(selectedIndex);
    // The address "Shop" and the title "Offers" give "Shop/Offers".
    SharedMetricsManager::LogScreen(tabName ? address + "/" + *tabName : address);
}

std::optional<std::string> TabMetricsViewPopulator::GetTabName(int tabIndex) const {
    if (tabIndex < 0 || tabIndex >= tabData.Count())
        Logging::LogError("Invalid tab index: {0}", tabIndex);
    // A tab without a title is named by its index, such as "Tab_2".
    return tabData.Get(tabIndex).Get("tab_title").AsOr(Format("Tab_{0}", tabIndex));
}

void TabMetricsViewPopulator::DropReferences() {
    ViewWidgetPopulator::DropReferences();
    tabData = ListRef();
}

const Registration tabMetricsViewPopulator([](TypeRegistry& types) { types.Add<TabMetricsViewPopulator>(); });

} // namespace Pellory
