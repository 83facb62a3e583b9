/*
 * Forwards the use of energy items and resource tokens to the matching server call, with the
 * item's id and the amount. Both controllers ignore the context and pass the callbacks on
 * unchanged.
 */
#include "game/inventory/model/counter_unit_consumption.h"

#include "engine/data/type_registry.h"
#include "game/inventory/model/inventory_api.h"

namespace Pellory {

// A refusal has no answer to pass on, so a failure handler must accept null as its data.
void AbstractCounterUnitConsumptionController::Refuse(const RemoteFailureCallback<>& failure) {
    failure(/*data=*/nullptr, "cannot use item");
}

void EnergyTokenConsumptionController::Consume(const CounterUnit& item, int64_t amount, const Ref<Object>&,
                                               RemoteSuccessCallback<> success, RemoteFailureCallback<> failure) {
    ResourceAPI::UseEnergyItems(item.id, amount, success, failure);
}

void ResourceTokenConsumptionController::Consume(const CounterUnit& item, int64_t amount, const Ref<Object>&,
                                                 RemoteSuccessCallback<> success, RemoteFailureCallback<> failure) {
    ResourceAPI::UseResourceTokens(item.id, amount, success, failure);
}

const Registration counterUnitConsumption([](TypeRegistry& types) { types.Add<CounterUnitConsumptionManager>(); });

} // namespace Pellory
