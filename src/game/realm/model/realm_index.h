#pragma once

#include "game/realm/records/realm_key.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

/// The objects at one site or on one tile, by their own keys.
template <class T>
struct RealmObjectMap : Object, Dictionary<RealmKey, Ref<T>> {};

/// Objects by the place that they concern. A place keeps its one map, which changes in place and stays when it is
/// empty, so observers learn that something changed there and not what it was before.
template <class Place, class T>
using RealmIndex = ObservableDictionary<Place, Ref<RealmObjectMap<T>>>;

/// In the order in which they were entered.
template <class Place, class T>
std::vector<Ref<T>> ObjectsUnder(const RealmIndex<Place, T>& index, Place place) {
    const Ref<RealmObjectMap<T>>* objects = index.Find(place);
    return objects ? (*objects)->Values() : std::vector<Ref<T>>();
}

} // namespace Pellory
