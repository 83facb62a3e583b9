#include "observation/observation_set.h"

namespace Nuvo {

ObservationSource::ObservationSource(IObservable<>& source)
    : observe([&source](const ObserverCallback<>& callback) -> Callback<> {
          source.Observe(callback);
          const Callback<> endObservation{&source, [&source, callback] { source.RemoveObservation(callback); }};
          return endObservation;
      }) {}

void ObservationSet::Observe(const ObservationSource& source, const ObserverCallback<>& callback) {
    Add(source.Observe(callback));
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
