#pragma once

#include "observation/observation_set.h"

namespace Nuvo {

/// Watches the game and enqueues toasts, from the login until a restart.
class IToastProducer {
public:
    virtual ~IToastProducer() = default;

    virtual void StartProducing() = 0;
    /// One restart may call it twice.
    virtual void StopProducing() = 0;
};

/// Base of the producers. What `StartProducing` begins through `observations` is ended here.
class AbstractToastProducer : public Object, public IToastProducer {
public:
    void StopProducing() override { observations.Clear(); }

protected:
    ObservationSet observations;
};

} // namespace Nuvo
