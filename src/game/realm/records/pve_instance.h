#pragma once

#include "game/common/records/reward.h"

namespace Pellory {

struct WorldStatePacket;

/// How hard a target is for the player.
enum class PveRating { EASY = 1, MEDIUM, HARD, IMPOSSIBLE };

/// One target on the map, with the hit points that it has left.
struct PveInstance : Object {
    int pveId = 0;
    int64_t instanceId = 0;
    int64_t hitpoints = 0;
    std::optional<PveRating> rating;

    static void Describe(Fields<PveInstance>& fields);
};

/// Something that a target may drop.
struct PveDrop : Reward {
    int chance = 0;
    int variance = 0;
    bool killOnly = false;

    static void Describe(Fields<PveDrop>& fields);
};

struct SmallPvePacket : Object {
    Ref<PveInstance> pveInstance;
    Ref<WorldStatePacket> worldState;

    static void Describe(Fields<SmallPvePacket>& fields);
};

} // namespace Pellory
