#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// The base of a view with tabs. It reports each tab as a screen, rather than the view as a whole.
class TabMetricsViewPopulator : public ViewWidgetPopulator {
public:
    /// The tabs' dictionaries, for their titles.
    void UpdateTabData(const ValueList& tabs) { tabData = tabs.Clone(); }

    static void Describe(Fields<TabMetricsViewPopulator>& fields);

protected:
    // An override of these two calls the one here.
    void RuntimeInitialize() override;
    /// The "on_tab_changed" callback.
    virtual void OnTabChanged(int selectedIndex);

    void LogViewPresent() override;
    virtual void LogViewPresent(int selectedIndex);
    /// Without one, the screen is named by its address alone.
    virtual std::optional<std::string> GetTabName(int tabIndex) const;

    void DropReferences() override;

    bool defaultViewLoggingDisabled = true;
    bool tabLoggingDisabled = false;

private:
    ValueList tabData;
    int currentTabIndex = -1;
};

} // namespace Pellory
