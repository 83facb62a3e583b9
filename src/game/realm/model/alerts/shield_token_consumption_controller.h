#pragma once

#include "game/inventory/model/counter_unit_consumption.h"

namespace Pellory {

/// Raises a shield over the player's city. Any amount but one throws `ArgumentError`.
class ShieldTokenConsumptionController : public AbstractCounterUnitConsumptionController {
public:
    void Consume(const CounterUnit& item, int64_t amount, const Ref<Object>&, RemoteSuccessCallback<> success,
                 RemoteFailureCallback<> failure) override;
};

} // namespace Pellory
