/*
 * Pairs each begun observation with a callback that ends it, so that `Clear` can end them
 * together.
 */
#include "observation/observation_set.h"

namespace Nuvo {

ObservationSource::ObservationSource(IObservable<>& observable)
    : observe([&observable](const ObserverCallback<>& callback) -> Callback<> {
          observable.Observe(callback);
          // The owner `&observable` lets `Clear` skip the removal once the observable is gone, so
          // the captured reference isn't used then.
          const Callback<> endObservation{&observable,
                                          [&observable, callback] { observable.RemoveObservation(callback); }};
          return endObservation;
      }) {}

void ObservationSet::Observe(const ObservationSource& source, const ObserverCallback<>& callback) {
    const Callback<> endObservation = source.Observe(callback);
    Add(endObservation);
}

void ObservationSet::Add(Callback<> removal) {
    if (removal)
        removals.push_back(std::move(removal));
}

void ObservationSet::Clear() {
    // Empties the list before the calls, so a removal that adds observations doesn't disturb this
    // loop.
    for (const Callback<>& removal : std::exchange(removals, {}))
        removal();
}

} // namespace Nuvo
