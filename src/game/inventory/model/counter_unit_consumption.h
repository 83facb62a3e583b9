#pragma once

#include "game/core/util/singleton_manager.h"
#include "game/inventory/records/counter_unit.h"
#include "net/remote_callbacks.h"

namespace Pellory {

/// Base of the controllers that use items. Each controller is for one type of items. Call
/// `CounterUnitExtension::Consume`, which chooses the controller.
class AbstractCounterUnitConsumptionController : public Object {
public:
    /// Uses the items. `context` is the object on which they are used, such as the tracker of a timer. The context and
    /// both callbacks may be null.
    virtual void Consume(const CounterUnit& item, int64_t amount, const Ref<Object>& context,
                         RemoteSuccessCallback<> success, RemoteFailureCallback<> failure) = 0;

    /// Refuses to use an item. Calls `failure` without asking the server.
    static void Refuse(const RemoteFailureCallback<>& failure);
};

/// Contains the controllers that use items. The keys are item types. Stores register the controllers in their
/// constructors.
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
