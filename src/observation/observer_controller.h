#pragma once

#include "runtime/ref.h"

#include <vector>

namespace Nuvo {

/// Something that observes the server's answers until the application object shuts down.
class IObserver {
public:
    virtual ~IObserver() = default;

    virtual void StartObservation() = 0;
    /// Begins the observations that must wait until the player is logged in.
    virtual void StartLateObservation() = 0;
    virtual void StopObservation() = 0;
};

/// Starts and stops the application's observers, in the order they were added.
class ObserverController : public Object {
public:
    /// Adds an observer. If the controller has already started, this starts the observer at once, but its
    /// `StartLateObservation` is only called at the next login.
    void AddObserver(const Ref<IObserver>& observer);

    void StartObservation();
    void StartLateObservation();
    void StopObservation();

private:
    void CallOnAll(void (IObserver::*method)());

    bool started = false;
    std::vector<Ref<IObserver>> observers;
};

} // namespace Nuvo
