/*
 * Joins an event and its parameters into one key and sends it to the game server; an accepted
 * error becomes an event with a prefix.
 */
#include "game/boot/metrics/pellory_metrics_driver.h"

#include "app/base_application.h"
#include "game/core/stores/config_store.h"

namespace Pellory {

void PelloryMetricsDriver::LogEvent(const std::string& eventName, const MetricParameters& parameters) {
    const BaseApplication* application = BaseApplication::TryInstance();
    if (!application || !application->HasRemoteClient())
        return;
    std::string key = eventName;
    for (const auto& [name, value] : parameters.value_or(DictionaryRef()))
        key += Format("__{0}_{1}", name, value.IsNull() ? "null" : value.ToString());
    Call("game/metrics/android/event/", {{"key", key}}, /*success=*/{}, /*failure=*/{}, {.retry = true});
}

void PelloryMetricsDriver::LogError(const std::string& errorKey, const MetricParameters& additionalParameters) {
    const ConfigStore* store = ConfigStore::TryInstance();
    // The bare key is checked, before the prefix is added: "timeout" is looked up as such, but
    // sent as "Error_timeout". Without a store or device configuration, the error is dropped.
    if (store && store->GetDeviceConfig() && store->GetDeviceConfig()->IsMetricsErrorKeyValid(errorKey))
        LogEvent("Error_" + errorKey, additionalParameters);
}

} // namespace Pellory
