#pragma once

#include <string>

namespace Pellory {

struct WorldPve;

/// How difficult a rival is for one hero. This depends on the influence of both. Influence is the sum of several stats,
/// such as charm.
struct PveDifficulty {
    static constexpr const char* UNKNOWN = "Unknown";

    std::string rating = UNKNOWN;
    /// From 1, which is the easiest, to `maxDifficultyNumber`.
    int number = 1;

    /// Rates how difficult it is to collaborate with a rival. The influence of the hero and the rival is added up, and
    /// decides which reward tier they can reach. The lower this tier, the higher the difficulty.
    static PveDifficulty GetCollabPveDifficultyRating(const WorldPve& pve, int ownInfluence, int targetInfluence,
                                                      int maxDifficultyNumber);
    /// Rates how difficult a fight is. Each possible rating has a threshold. The result is the rating with the highest
    /// threshold that is less than the target's influence divided by the hero's.
    static PveDifficulty GetAdversarialPveDifficultyRating(int ownInfluence, int targetInfluence,
                                                           int maxDifficultyNumber);
};

} // namespace Pellory
