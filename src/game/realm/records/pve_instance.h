#pragma once

#include "game/common/records/reward.h"

namespace Pellory {

struct WorldStatePacket;

/// How hard it is for the player to beat a rival.
enum class PveRating { EASY = 1, MEDIUM, HARD, IMPOSSIBLE };

/// One rival in the city, with the hit points that are left.
struct PveInstance : Object {
    int pveId = 0;
    int64_t instanceId = 0;
    int64_t hitpoints = 0;
    std::optional<PveRating> rating;

    static void Describe(Fields<PveInstance>& fields);
};

/// A reward that the player may get from a rival.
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
