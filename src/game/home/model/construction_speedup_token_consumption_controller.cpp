/*
 * Turns the chosen speed-up item and the tracker of a construction into one server call, whose
 * result reaches the caller through the callbacks.
 */
#include "game/home/model/construction_speedup_token_consumption_controller.h"

#include "game/home/model/city_api.h"
#include "game/inventory/records/counter_unit.h"

namespace Pellory {

void ConstructionSpeedupTokenConsumptionController::Consume(const CounterUnit& item, int64_t amount,
                                                            const ConstructionTimerTracker& tracker,
                                                            RemoteSuccessCallback<> success,
                                                            RemoteFailureCallback<> failure) {
    // The tracker's id is passed as the land id, since constructions are keyed by land.
    CityAPI::SpeedupBuildingConstructionToken(tracker.Id(), item.id, amount, tracker.FinishTime(), success, failure,
                                              /*retry=*/false);
}

} // namespace Pellory
