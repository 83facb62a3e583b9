/*
 * Puts version numbers into error reports before the base class handles them, and installs the
 * delegate that does this before it registers drivers.
 */
#include "game/boot/metrics/pellory_metrics_manager.h"

#include "app/base_application.h"
#include "game/core/addressables_utility.h"
#include "game/core/tables/tech_tree_store.h"

namespace Pellory {

void PelloryMetricsDelegate::LogError(const std::string& errorKey, const MetricParameters& additionalParameters) {
    const DictionaryRef parameters = additionalParameters.value_or(DictionaryRef());
    // An error can occur before the application or the tables exist. The report then goes out
    // without that version.
    if (const BaseApplication* application = BaseApplication::TryInstance())
        parameters.Set("cl_ver", application->ClientVersion());
    if (const AccessibleTechTree* tables = TechTreeStore::TryTables())
        parameters.Set("tt_ver", tables->Version());
    // The build of the assets.
    parameters.Set("ab_ver", AddressablesUtility::AddressablesGitHash());
    BaseMetricsDelegate::LogError(errorKey, parameters);
}

void PelloryMetricsManager::Initialize(const std::vector<Ref<IBaseMetricsDriver>>& metricsDrivers) {
    // A later call finds the delegate in place and keeps it, so it only adds drivers.
    if (!dynamic_cast<PelloryMetricsDelegate*>(del.Get()))
        del = New<PelloryMetricsDelegate>();
    for (const Ref<IBaseMetricsDriver>& driver : metricsDrivers)
        RegisterDriver(driver->GetDriverName(), driver);
}

} // namespace Pellory
