#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "runtime/enum_names.h"

namespace Pellory {

NAMED_ENUM(AllyTab, SEARCH, HIRED, ACTIVITY, OFFERED);

/// The ally dialog. Each of its pages has its own populator. While the dialog is shown, `AllyStore` keeps the allies
/// that other players offer.
class AllyMainPopulator final : public TabMetricsViewPopulator {
public:
    using Tab = AllyTab;

    struct TabInfo {
        Tab tabKey = Tab::SEARCH;
        LocalizedString tabTitle;
        std::string tabPrefab;
        std::string tabPagePrefab;

        static void Describe(Fields<TabInfo>& fields);
    };

    static void Describe(Fields<AllyMainPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    std::vector<TabInfo> tabs;
};

} // namespace Pellory
