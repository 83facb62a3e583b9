#pragma once

#include "runtime/value.h"

namespace Pellory {

/// Posts a link to a place in the city to the player's crew.
class ShareCoordinateChildPopulator {
public:
    static constexpr const char* REALM_OBJECT_DATA_KEY = "realm_object";

    /// What a view puts under its key for the share button. The place is a `Site`, a `MultiSite` or a
    /// `RealmCoordinate`.
    static ValueDictionary Populate(const Value& place) { return {{REALM_OBJECT_DATA_KEY, place}}; }

    // TODO(ShareCoordinateChildPopulator): the button itself.
};

} // namespace Pellory
