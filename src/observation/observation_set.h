#pragma once

#include "observation/observable.h"

#include <vector>

namespace Nuvo {

/// Remembers the observations that its owner begins, so that one `Clear` ends them all. A source
/// that has gone meanwhile is skipped.
class ObservationSet {
public:
    void Observe(IObservable<>& source, const ObserverCallback<>& callback);

    template <class Source>
    void ObserveDiff(Source& source, const typename Source::DiffObserver& callback) {
        source.ObserveDiff(callback);
        Add({&source, [&source, callback] { source.RemoveDiffObservation(callback); }});
    }

    template <class Source>
    void ObserveKey(Source& source, typename Source::Key key, const typename Source::KeyObserver& callback) {
        source.ObserveKey(key, callback);
        Add({&source, [&source, key, callback] { source.RemoveObservationOnKey(key, callback); }});
    }

    /// For an observation begun by other means. An unset `removal` is ignored.
    void Add(Callback<> removal);

    void Clear();

private:
    std::vector<Callback<>> removals;
};

} // namespace Nuvo
