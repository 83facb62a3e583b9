#pragma once

#include "game/realm/records/realm_key.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

/// The objects that belong to one site or one tile, such as its marches. Maps each object's own key to the object.
template <class T>
struct RealmObjectMap : Object, Dictionary<RealmKey, Ref<T>> {};

/// Maps each site or tile to the objects that belong to it. Observers learn which site or tile has changed, but not
/// which objects it had before.
template <class Place, class T>
using RealmIndex = ObservableDictionary<Place, Ref<RealmObjectMap<T>>>;

/// Returns the objects that belong to `place`, which is a site or a tile.
template <class Place, class T>
std::vector<Ref<T>> ObjectsUnder(const RealmIndex<Place, T>& index, Place place) {
    const Ref<RealmObjectMap<T>>* objects = index.Find(place);
    return objects ? (*objects)->Values() : std::vector<Ref<T>>();
}

} // namespace Pellory
