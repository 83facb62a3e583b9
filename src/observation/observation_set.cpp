#include "observation/observation_set.h"

namespace Nuvo {

void ObservationSet::Observe(IObservable<>& source, const ObserverCallback<>& callback) {
    source.Observe(callback);
    Add({&source, [&source, callback] { source.RemoveObservation(callback); }});
}

void ObservationSet::Add(Callback<> removal) {
    if (removal)
        removals.push_back(std::move(removal));
}

void ObservationSet::Clear() {
    for (const Callback<>& removal : std::exchange(removals, {}))
        removal();
}

} // namespace Nuvo
