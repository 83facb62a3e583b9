#include "game/realm/ui/march/pve_difficulty.h"

#include "game/core/stores/config_store.h"
#include "game/realm/records/world_pve.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Converts a fraction from 0 to 1 into a number from 1 to `highest`, and rounds it up.
int ScaleFromOneTo(int highest, float fraction) {
    for (int number = 1; number < highest; ++number) {
        if (fraction <= static_cast<float>(number) / static_cast<float>(highest))
            return number;
    }
    return std::max(highest, 1);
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
    const int highestNumber = std::max(maxDifficultyNumber, 1);
    const int highestTier = ratings.Count() - 1; // The first rating is for tier 0.
    // The higher the reward tier that the hero and the rival can reach together, the lower the difficulty.
    const int easiness = ScaleFromOneTo(highestNumber, Ratio(earnedTier, highestTier));
    return {rating ? *rating : UNKNOWN, highestNumber - easiness + 1};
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
    difficulty.number = ScaleFromOneTo(maxDifficultyNumber, Ratio(exceededCount, ratings.Count()));
    return difficulty;
}

} // namespace Pellory
