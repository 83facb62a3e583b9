#pragma once

#include "runtime/dictionary.h"
#include "runtime/enum_names.h"

#include <functional>

namespace Pellory {

/// The kind of source that grants an attribute. It decides what the source's id means.
NAMED_ENUM(AttributeSourceType,
           SOURCE_TYPE_ALL = 0,
           SOURCE_TYPE_SIMPLE = 1,
           SOURCE_TYPE_HERO = 2,
           SOURCE_TYPE_GLOBAL_HERO = 3,
           SOURCE_TYPE_HERO_ABILITY = 4,
           SOURCE_TYPE_GLOBAL_HERO_ABILITY = 5,
           SOURCE_TYPE_EQUIPMENT_HERO_GLOBAL = 1000,
           SOURCE_TYPE_EQUIPMENT_HERO = 1001,
           SOURCE_TYPE_EQUIPMENT_LAND_GLOBAL = 1002,
           SOURCE_TYPE_EQUIPMENT_LAND = 1003,
           SOURCE_TYPE_HERO_SKILL = 2001,
           SOURCE_TYPE_DEFENDER_SLOT_SUPPORT_HERO_SKILL = 2002,
           SOURCE_TYPE_MULTISITE_SUPPORT_HERO_SKILL = 2003,
           SOURCE_TYPE_RALLY_JOINER_SUPPORT_HERO_SKILL = 2004,
           SOURCE_TYPE_OTHER_USER_DEFENDER_SUPPORT_HERO_SKILL = 2005,
           SOURCE_TYPE_OPPONENT_SUPPORT_HERO_SKILL = 2006,
           SOURCE_TYPE_OPPONENT_DEFENDER_SLOT_SUPPORT_HERO_SKILL = 2007,
           SOURCE_TYPE_OPPONENT_MULTISITE_SUPPORT_HERO_SKILL = 2008,
           SOURCE_TYPE_OPPONENT_RALLY_JOINER_SUPPORT_HERO_SKILL = 2009,
           SOURCE_TYPE_OPPONENT_OTHER_USER_DEFENDER_SUPPORT_HERO_SKILL = 2010);

/// Decides whether an attribute source counts when `AttributeService::Query` adds up attributes. A filter must not use
/// `Query` itself.
using AttributeSourceFilter = std::function<bool(AttributeSourceType type, int64_t id)>;

/// The ids of the sources of type `SOURCE_TYPE_SIMPLE`.
enum class PermanentAttributeSourceId {
    SOURCE_ID_MISC,
    SOURCE_ID_BUILDING,
    SOURCE_ID_REQUIREMENT,
    SOURCE_ID_EQUIPMENT,
    SOURCE_ID_WONDER,
    SOURCE_ID_WORLD,
    SOURCE_ID_DECREE,
    SOURCE_ID_TITLE,
    SOURCE_ID_CLASS,
    SOURCE_ID_SUBSCRIPTION,
    SOURCE_ID_ARTIFACT,
};

/// Identifies an attribute source. What `id` means depends on `type`: for a hero, it is the hero type, and for the
/// furniture of a room, the land id.
struct AttributeSourceKey {
    constexpr AttributeSourceKey(AttributeSourceType type, int64_t id) : type(type), id(id) {}
    constexpr AttributeSourceKey(PermanentAttributeSourceId id)
        : AttributeSourceKey(AttributeSourceType::SOURCE_TYPE_SIMPLE, static_cast<int64_t>(id)) {}

    bool operator==(const AttributeSourceKey&) const = default;
    int32_t GetHashCode() const { return CombineHashes(type, id); }

    AttributeSourceType type;
    int64_t id;
};

/// Maps the names of attributes to amounts. Bonuses and boosts are in basis points.
using AttributeValues = Dictionary<std::string, float>;
using AttributeSources = Dictionary<AttributeSourceKey, AttributeValues>;

class AttributeSourceUtils {
public:
    /// The sources that apply to the player as a whole rather than to one hero or land.
    static constexpr std::array GLOBAL_SOURCE_TYPES{
        AttributeSourceType::SOURCE_TYPE_SIMPLE,
        AttributeSourceType::SOURCE_TYPE_GLOBAL_HERO,
        AttributeSourceType::SOURCE_TYPE_GLOBAL_HERO_ABILITY,
        AttributeSourceType::SOURCE_TYPE_EQUIPMENT_HERO_GLOBAL,
        AttributeSourceType::SOURCE_TYPE_EQUIPMENT_LAND_GLOBAL,
    };

    /// Whether the type is one of `GLOBAL_SOURCE_TYPES`. Ignores `sourceId`, which is only there so that the function
    /// can be used as an `AttributeSourceFilter`.
    static bool IsGlobalSource(AttributeSourceType sourceType, int64_t sourceId);
};

} // namespace Pellory
