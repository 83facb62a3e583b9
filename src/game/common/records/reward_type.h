#pragma once

#include "runtime/enum_names.h"

namespace Pellory {

/// The kind of thing that a reward gives or a cost takes. The reward's id refers to this kind of thing: with `ITEM`,
/// for example, it is the id of an item.
NAMED_ENUM(RewardType,
           ROLL = 0,
           PREMIUM = 1,
           RESOURCE = 2,
           ITEM = 3,
           EQUIPMENT = 4,
           CHEST = 5,
           REQUIREMENT = 6,
           HERO_EXPERIENCE = 7,
           HERO_SHARD = 8,
           CLAN_CHEST_EXPERIENCE = 9,
           CLAN_CHEST_KEYS = 10,
           UNLOOTABLE_RESOURCES = 11,
           CLAN_CHEST = 12,
           SENDER_AND_CLAN_SHARED_CLAN_CHEST = 13,
           ENERGY = 14,
           HERO_UNLOCK = 15,
           CLAN_ONLY_SHARED_CLAN_CHEST = 16,
           HERO_GRANT = 17,
           TROOP = 18,
           CUSTOM_REWARD_GROUP = 100,
           REWARD_PROXY = 200,
           REWARDED_VIDEO = 300,
           NONE = 9999999);

} // namespace Pellory
