#pragma once

#include "observation/observable.h"

#include <vector>

namespace Nuvo {

/// Something that an observer without parameters can watch: an `IObservable`, one key of a dictionary (see `KeyIn`), or
/// a function that begins an observation and returns the callback that ends it.
class ObservationSource {
public:
    ObservationSource(IObservable<>& observable);

    template <class Function>
        requires std::is_invocable_r_v<Callback<>, const Function&, const ObserverCallback<>&>
    ObservationSource(Function observe) : observe(std::move(observe)) {}

    Callback<> Observe(const ObserverCallback<>& callback) const { return observe(callback); }

private:
    std::function<Callback<>(const ObserverCallback<>&)> observe;
};

/// Wraps an observer that takes no arguments, so that it can watch a source that passes arguments. The wrapper ignores
/// these arguments.
template <class... Args>
ObserverCallback<Args...> IgnoringArguments(const ObserverCallback<>& callback) {
    const auto call = [callback](Observed<Args>...) { callback(); };
    const Ref<Object> owner = callback.Owner();
    return owner ? ObserverCallback<Args...>(owner, call) : ObserverCallback<Args...>(call);
}

/// Returns a source for observing the value of one key in an observable dictionary. The key need not exist yet.
template <class Source>
ObservationSource KeyIn(Source& source, typename Source::Key key) {
    return [&source, key](const ObserverCallback<>& callback) -> Callback<> {
        const auto onChange = IgnoringArguments<typename Source::Mapped, typename Source::Mapped>(callback);
        source.ObserveKey(key, onChange);
        return {&source, [&source, key, onChange] { source.RemoveObservationOnKey(key, onChange); }};
    };
}

/// Keeps a list of observations, so that `Clear` can end them all. `Clear` skips observed objects that no longer exist.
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

    /// Adds an observation that was begun elsewhere. `Clear` calls `removal` to end it. An empty `removal` is ignored.
    void Add(Callback<> removal);

    void Clear();

private:
    std::vector<Callback<>> removals;
};

} // namespace Nuvo
