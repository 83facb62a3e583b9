#pragma once

#include "observation/observable.h"

#include <vector>

namespace Nuvo {

/// Anything that tells an observer without arguments: an `IObservable`, one key of a dictionary (`KeyIn`), or
/// whatever a function observes, which returns what ends that.
class ObservationSource {
public:
    ObservationSource(IObservable<>& source);

    template <class Function>
        requires std::is_invocable_r_v<Callback<>, const Function&, const ObserverCallback<>&>
    ObservationSource(Function observe) : observe(std::move(observe)) {}

    Callback<> Observe(const ObserverCallback<>& callback) const { return observe(callback); }

private:
    std::function<Callback<>(const ObserverCallback<>&)> observe;
};

/// The same observer for a source that has arguments to tell.
template <class... Args>
ObserverCallback<Args...> IgnoringArguments(const ObserverCallback<>& callback) {
    const auto call = [callback](Observed<Args>...) { callback(); };
    const Ref<Object> owner = callback.Owner();
    return owner ? ObserverCallback<Args...>(owner, call) : ObserverCallback<Args...>(call);
}

/// The value under one key, which need not be present yet.
template <class Source>
ObservationSource KeyIn(Source& source, typename Source::Key key) {
    return [&source, key](const ObserverCallback<>& callback) -> Callback<> {
        const auto onChange = IgnoringArguments<typename Source::Mapped, typename Source::Mapped>(callback);
        source.ObserveKey(key, onChange);
        return {&source, [&source, key, onChange] { source.RemoveObservationOnKey(key, onChange); }};
    };
}

/// Remembers the observations that its owner begins, so that one `Clear` ends them all. A source
/// that has gone meanwhile is skipped.
class ObservationSet {
public:
    void Observe(const ObservationSource& source, const ObserverCallback<>& callback);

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
