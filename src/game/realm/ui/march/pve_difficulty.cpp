#include "game/realm/ui/march/pve_difficulty.h"

#include "game/core/stores/config_store.h"
#include "game/realm/records/world_pve.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Divides the range from 0 to 1 into equal steps, and returns the number of the step that contains `share`.
int StepReaching(float share, int steps) {
    for (int step = 1; step < steps; ++step) {
        if (share <= static_cast<float>(step) / static_cast<float>(steps))
            return step;
    }
    return std::max(steps, 1);
}

float ShareOf(int part, int whole) {
    return static_cast<float>(part) / static_cast<float>(whole);
}

int EarnedRewardTier(const WorldPve& pve, int64_t score) {
    std::vector<int> keys = pve.pveRewardTiers.Keys();
    std::ranges::sort(keys);
    int earned = 0;
    for (const int key : keys) {
        const WorldPveRewardTier& tier = *pve.pveRewardTiers.At(key);
        if (score >= tier.requiredScore)
            earned = tier.rewardTier;
    }
    return earned;
}

} // namespace

PveDifficulty PveDifficulty::GetCollabPveDifficultyRating(const WorldPve& pve, int ownInfluence, int targetInfluence,
                                                          int maxDifficultyNumber) {
    const auto& ratings = ConfigStore::Config().pveCollabDifficultyRating;
    const int tier = EarnedRewardTier(pve, int64_t{ownInfluence} + targetInfluence);
    const std::string* rating = ratings.Find(tier);
    const int steps = std::max(maxDifficultyNumber, 1);
    return {rating ? *rating : UNKNOWN, steps - StepReaching(ShareOf(tier, ratings.Count() - 1), steps) + 1};
}

PveDifficulty PveDifficulty::GetAdversarialPveDifficultyRating(int ownInfluence, int targetInfluence,
                                                               int maxDifficultyNumber) {
    const auto& ratings = ConfigStore::Config().pveAttackDifficultyRating;
    const float ratio = ShareOf(targetInfluence, ownInfluence);
    PveDifficulty difficulty;
    float highest = 0;
    int exceeded = 0;
    for (const auto& [threshold, rating] : ratings) {
        if (ratio <= threshold)
            continue;
        ++exceeded;
        if (threshold >= highest) {
            highest = threshold;
            difficulty.rating = rating;
        }
    }
    difficulty.number = StepReaching(ShareOf(exceeded, ratings.Count()), maxDifficultyNumber);
    return difficulty;
}

} // namespace Pellory
