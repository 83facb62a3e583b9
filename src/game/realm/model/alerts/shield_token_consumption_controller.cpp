/*
 * Passes the use of a shield item on to `WorldService`, which receives both callbacks.
 */
#include "game/realm/model/alerts/shield_token_consumption_controller.h"

#include "game/realm/model/calls/world_service.h"
#include "runtime/format.h"

namespace Pellory {

void ShieldTokenConsumptionController::Consume(const CounterUnit& item, int64_t amount, const Ref<Object>&,
                                               RemoteSuccessCallback<> success, RemoteFailureCallback<> failure) {
    // The call below carries no amount, so a request for 3 would look the same as one for 1.
    if (amount != 1)
        throw ArgumentError(Format("Incorrect consumption for shield item: {0} amount: {1}", item.name, amount));
    WorldService::UseShield(item.id, success, failure);
}

} // namespace Pellory
