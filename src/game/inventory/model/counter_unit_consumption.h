#pragma once

#include "game/core/util/singleton_manager.h"
#include "game/inventory/records/counter_unit.h"
#include "net/remote_callbacks.h"

namespace Pellory {

/// Uses the items of one type. Callers go through `CounterUnitExtension::Consume`.
class AbstractCounterUnitConsumptionController : public Object {
public:
    /// The context is what the items are used on, and may be null. Either callback may be unset.
    virtual void Consume(const CounterUnit& item, int64_t amount, const Ref<Object>& context,
                         RemoteSuccessCallback<> success, RemoteFailureCallback<> failure) = 0;

    /// Reports a use that cannot even be asked of the server.
    static void Refuse(const RemoteFailureCallback<>& failure);
};

/// The controllers by item type, which the features' stores register.
class CounterUnitConsumptionManager : public SingletonManager<CounterUnitConsumptionManager, CounterUnit::Type,
                                                              AbstractCounterUnitConsumptionController> {};

class EnergyTokenConsumptionController : public AbstractCounterUnitConsumptionController {
public:
    void Consume(const CounterUnit& item, int64_t amount, const Ref<Object>&, RemoteSuccessCallback<> success,
                 RemoteFailureCallback<> failure) override;
};

class ResourceTokenConsumptionController : public AbstractCounterUnitConsumptionController {
public:
    void Consume(const CounterUnit& item, int64_t amount, const Ref<Object>&, RemoteSuccessCallback<> success,
                 RemoteFailureCallback<> failure) override;
};

} // namespace Pellory
