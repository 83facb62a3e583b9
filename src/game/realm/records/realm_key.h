#pragma once

#include "runtime/namespaces.h"

#include <cstdint>
#include <string>
#include <type_traits>

namespace Pellory {

/// Identifies a site, a march or an activity.
struct RealmKey {
    constexpr RealmKey() = default;
    constexpr RealmKey(int objectType, int64_t objectId) : objectType(objectType), objectId(objectId) {}

    /// Takes a `SiteType`, a `MarchType` or an `ActivityType` as the object type.
    template <class Type>
        requires std::is_enum_v<Type>
    constexpr RealmKey(Type objectType, int64_t objectId) : RealmKey(static_cast<int>(objectType), objectId) {}

    constexpr bool operator==(const RealmKey&) const = default;
    int32_t GetHashCode() const { return objectType ^ static_cast<int32_t>(objectId ^ (objectId >> 32)); }
    std::string ToString() const { return "(" + std::to_string(objectType) + ", " + std::to_string(objectId) + ")"; }

    int objectType = 0;
    int64_t objectId = 0;
};

} // namespace Pellory
