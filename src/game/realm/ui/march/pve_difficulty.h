#pragma once

#include <string>

namespace Pellory {

struct WorldPve;

/// How hard a target of the realm will be for one hero, by the influence of both.
struct PveDifficulty {
    static constexpr const char* UNKNOWN = "Unknown";

    std::string rating = UNKNOWN;
    /// From 1, the easiest, to as many steps as the screen shows.
    int number = 1;

    /// The target scores with the hero, and the rating is that of the reward tier they will reach together.
    static PveDifficulty GetCollabPveDifficultyRating(const WorldPve& pve, int ownInfluence, int targetInfluence,
                                                      int maxDifficultyNumber);
    /// The rating is that of the highest ratio that the target exceeds.
    static PveDifficulty GetAdversarialPveDifficultyRating(int ownInfluence, int targetInfluence,
                                                           int maxDifficultyNumber);
};

} // namespace Pellory
