#include "game/realm/ui/march/pve_difficulty.h"

#include "game/core/stores/config_store.h"
#include "game/realm/records/world_pve.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Divides the range from 0 to 1 into equal steps, and returns the number of the step that contains `fraction`. The
/// first step has the number 1.
int NumberOfStepContaining(float fraction, int stepCount) {
    for (int step = 1; step < stepCount; ++step) {
        if (fraction <= static_cast<float>(step) / static_cast<float>(stepCount))
            return step;
    }
    return std::max(stepCount, 1);
}

float Ratio(int numerator, int denominator) {
    return static_cast<float>(numerator) / static_cast<float>(denominator);
}

int EarnedRewardTier(const WorldPve& pve, int64_t score) {
    std::vector<int> tierKeys = pve.pveRewardTiers.Keys();
    std::ranges::sort(tierKeys);
    int earnedTier = 0;
    for (const int key : tierKeys) {
        const WorldPveRewardTier& tier = *pve.pveRewardTiers.At(key);
        if (score >= tier.requiredScore)
            earnedTier = tier.rewardTier;
    }
    return earnedTier;
}

} // namespace

PveDifficulty PveDifficulty::GetCollabPveDifficultyRating(const WorldPve& pve, int ownInfluence, int targetInfluence,
                                                          int maxDifficultyNumber) {
    const auto& ratings = ConfigStore::Config().pveCollabDifficultyRating;
    const int earnedTier = EarnedRewardTier(pve, int64_t{ownInfluence} + targetInfluence);
    const std::string* rating = ratings.Find(earnedTier);
    const int stepCount = std::max(maxDifficultyNumber, 1);
    const int highestTier = ratings.Count() - 1; // The first rating is for tier 0.
    // The higher the reward tier that the hero and the rival can reach together, the lower the difficulty.
    const int easiness = NumberOfStepContaining(Ratio(earnedTier, highestTier), stepCount);
    return {rating ? *rating : UNKNOWN, stepCount - easiness + 1};
}

PveDifficulty PveDifficulty::GetAdversarialPveDifficultyRating(int ownInfluence, int targetInfluence,
                                                               int maxDifficultyNumber) {
    const auto& ratings = ConfigStore::Config().pveAttackDifficultyRating;
    const float influenceRatio = Ratio(targetInfluence, ownInfluence);
    // The text is that of the highest threshold that is exceeded. The number depends on how many are exceeded.
    PveDifficulty difficulty;
    float highestExceeded = 0;
    int exceededCount = 0;
    for (const auto& [threshold, rating] : ratings) {
        if (influenceRatio <= threshold)
            continue;
        ++exceededCount;
        if (threshold >= highestExceeded) {
            highestExceeded = threshold;
            difficulty.rating = rating;
        }
    }
    difficulty.number = NumberOfStepContaining(Ratio(exceededCount, ratings.Count()), maxDifficultyNumber);
    return difficulty;
}

} // namespace Pellory
