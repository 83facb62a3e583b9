#pragma once

#include "net/base_api.h"

namespace Pellory {

struct Reward;

/// The server calls about heroes. `nextTier` and `nextRank` are the tier and rank to be reached.
/// `expectedCompletionDate` is the completion date of the running timer.
class HeroAPI : public BaseAPI {
public:
    using Success = RemoteSuccessCallback<>;
    using Failure = RemoteFailureCallback<>;
    /// Maps item ids to amounts.
    using ItemAmounts = Dictionary<int, int64_t>;

    /// Requests the state of one hero, or of all heroes if `heroType` is not set.
    static void GetHeroGamestate(std::optional<int64_t> heroType, Success success, Failure failure, bool retry);
    static void HireHero(int heroType, Success success, Failure failure, bool retry);

    /// `costs` must come from `UserHeroExtension::GetHeroHealCosts`, because the server compares them with its own.
    static void HealHero(int heroType, int healAmount, const std::vector<Ref<Reward>>& costs, Success success,
                         Failure failure, bool retry);
    static void SpeedupHeroHeal(int heroType, Success success, Failure failure, bool retry);
    static void SpeedupHeroHealWithTokens(int heroType, int speedupTokenId, int64_t amount,
                                          int64_t expectedCompletionDate, Success success, Failure failure, bool retry);

    static void FeedHero(int heroType, const ItemAmounts& items, Success success, Failure failure, bool retry);
    static void TierHero(int heroType, int nextTier, bool usePoints, const ItemAmounts& items, Success success,
                         Failure failure, bool retry);
    static void BuyTierSpeedup(int heroType, int nextTier, Success success, Failure failure, bool retry);
    static void SpeedupTierUpWithTokens(int heroType, int nextTier, int speedupTokenId, int amount,
                                        int64_t expectedCompletionDate, Success success, Failure failure, bool retry);
    static void SpeedupTierUpWithResources(int heroType, int nextTier, const Dictionary<int, int>& resources,
                                           Success success, Failure failure, bool retry);
    static void SpeedupTierUpWithRewardedVideo(const std::string& videoTicketId, int heroType, int nextTier,
                                               int64_t expectedCompletionDate, Success success, Failure failure,
                                               bool retry);
    static void CompleteTierUp(int heroType, int nextTier, Success success, Failure failure, bool retry);
    static void RankUp(int heroType, int nextRank, bool usePoints, Success success, Failure failure, bool retry);

    static void AssignHero(int heroType, bool defending, int postId, Success success, Failure failure, bool retry);
    static void UnassignHero(int heroType, Success success, Failure failure, bool retry);
    static void ChooseStartingHero(int heroType, Success success, Failure failure, bool retry);
};

} // namespace Pellory
