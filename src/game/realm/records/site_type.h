#pragma once

#include "runtime/enum_names.h"

namespace Pellory {

/// The types of sites. The field `objectType` of a site contains one of these numbers.
NAMED_ENUM(SiteType,
           USER_CITY = 100,
           WORLD_PVE = 101,
           RESOURCE_NODE = 102,
           REWARD_DUMP = 103,
           LOBBY = 104,
           WONDER_MAJOR = 110,
           WONDER_SUB = 111,
           WONDER_MINI = 112,
           WONDER_DYNAMIC = 113,
           LAND_PVE = 10001);

class SiteTypeExtensions {
    using enum SiteType;

public:
    static constexpr bool IsPveSite(SiteType type) { return type == WORLD_PVE || type == LAND_PVE; }
    static constexpr bool IsMarchSendable(SiteType type) { return USER_CITY <= type && type <= LOBBY; }
    static constexpr bool IsMarchMovable(SiteType type) { return IsMarchSendable(type); }
    static constexpr bool IsWonderSite(SiteType type) { return IsFixedWonderSite(type) || type == WONDER_DYNAMIC; }
    static constexpr bool IsFixedWonderSite(SiteType type) { return WONDER_MAJOR <= type && type <= WONDER_MINI; }

    /// Returns the name of the type, or an empty text for an unknown type.
    static std::string ToStringCached(SiteType type) { return IsDefined(type) ? EnumName(type) : std::string(); }
};

} // namespace Pellory
