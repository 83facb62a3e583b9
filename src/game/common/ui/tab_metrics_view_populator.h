#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// Base of views with tabs. By default, it reports each tab to the metrics as a screen, and not the view as a whole.
class TabMetricsViewPopulator : public ViewWidgetPopulator {
public:
    /// Receives the widget data of the tabs. Their titles are used as names in the metrics.
    void UpdateTabData(const ListRef& tabs) { tabData = tabs.Clone(); }

    static void Describe(Fields<TabMetricsViewPopulator>& fields);

protected:
    /// Writes these tabs into the widget data, and passes them to `UpdateTabData`.
    void SetTabs(const ListRef& tabs);

    // Overrides of this and the next function must call the base implementation.
    void RuntimeInitialize() override;
    /// Runs as the callback "on_tab_changed".
    virtual void OnTabChanged(int selectedIndex);

    void LogViewPresent() override;
    virtual void LogViewPresent(int selectedIndex);
    /// Returns the tab's name for the metrics. If this function returns null, only the view's address is reported.
    virtual std::optional<std::string> GetTabName(int tabIndex) const;

    void DropReferences() override;

    bool defaultViewLoggingDisabled = true;
    bool tabLoggingDisabled = false;

private:
    ListRef tabData;
    int currentTabIndex = -1;
};

} // namespace Pellory
