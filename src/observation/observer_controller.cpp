#include "observation/observer_controller.h"

namespace Nuvo {

void ObserverController::AddObserver(const Ref<IObserver>& observer) {
    observers.push_back(observer);
    if (started)
        observer->StartObservation();
}

void ObserverController::StartObservation() {
    started = true;
    CallOnAll(&IObserver::StartObservation);
}

void ObserverController::StartLateObservation() {
    started = true;
    CallOnAll(&IObserver::StartLateObservation);
}

void ObserverController::StopObservation() {
    if (started)
        CallOnAll(&IObserver::StopObservation);
}

void ObserverController::CallOnAll(void (IObserver::*method)()) {
    // Loops over a copy, because an observer may add others during the loop. The new ones needn't be called here,
    // because `AddObserver` starts them.
    for (const Ref<IObserver>& observer : std::vector(observers))
        (*observer.*method)();
}

} // namespace Nuvo
