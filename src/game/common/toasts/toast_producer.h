#pragma once

#include "observation/observation_set.h"

namespace Nuvo {

/// Observes the game and enqueues toasts, from the login until a restart.
class IToastProducer {
public:
    virtual ~IToastProducer() = default;

    virtual void StartProducing() = 0;
    /// Stops the producer. May be called twice during one restart.
    virtual void StopProducing() = 0;
};

/// Base of the toast producers. `StopProducing` removes the observers that a subclass has added through `observations`.
class AbstractToastProducer : public Object, public IToastProducer {
public:
    void StopProducing() override { observations.Clear(); }

protected:
    ObservationSet observations;
};

} // namespace Nuvo
