#pragma once

#include "observation/aggregated_transactional.h"
#include "observation/observable_dictionary.h"

namespace Nuvo {

/// A map with two keys. For each first key, there is a child dictionary that maps the second keys to the values.
/// Observers watch the child dictionaries, whose transactions begin and commit together.
template <class KeyA, class KeyB, class V>
class ObservableMultiMap : public Object, public ITransactional {
public:
    using Child = ObservableDictionary<KeyB, V>;

    /// Returns the child dictionary for this key, and creates it if necessary. A child dictionary is never removed.
    Child& GetChildDictionary(const KeyA& keyA) {
        Ref<Child>& child = rootDictionary[keyA];
        if (!child) {
            child = New<Child>();
            aggregateTransactional.Add(*child);
        }
        return *child;
    }

    bool Remove(const KeyA& keyA, const KeyB& keyB) {
        const Ref<Child> child = rootDictionary.Get(keyA);
        return child && child->Remove(keyB);
    }

    bool BeginTransaction() override { return aggregateTransactional.BeginTransaction(); }
    void CommitTransaction(bool fake = false) override { aggregateTransactional.CommitTransaction(fake); }

private:
    AggregatedTransactional aggregateTransactional;
    Dictionary<KeyA, Ref<Child>> rootDictionary;
};

} // namespace Nuvo
