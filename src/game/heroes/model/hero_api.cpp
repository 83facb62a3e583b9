/*
 * Turns each action on a hero into one remote call with a path, named parameters, the two
 * callbacks and the options for sending. Calls that must not be applied twice set
 * `mustTakeEffectOnce`, since a retry may send them again; others go through `OverSocket`. Many
 * calls also send what the caller expects, such as a cost, a tier or a completion date. Nothing is
 * checked or changed locally, so results reach the caller only through the callbacks.
 */
#include "game/heroes/model/hero_api.h"

#include "game/common/rewards/reward_service.h"

namespace Pellory {
namespace {

/// Formats the costs as JSON rows of type, id and total amount, such as [[2,1,150],[3,77,2]].
std::string ExpectedCosts(const std::vector<Ref<Reward>>& costs) {
    // Merging comes first, so each reward appears with its total: two costs of type 2 and id 1,
    // with amounts 100 and 50, become the single row [2,1,150]. Without any costs there are no
    // rows.
    std::vector<std::vector<int64_t>> rows;
    for (const Ref<Reward>& cost : RewardService::MergeRewards(costs))
        rows.push_back({static_cast<int64_t>(cost->rewardType), cost->rewardId, cost->amount});
    return ToJson(rows);
}

} // namespace

// Without a hero type the parameter is left out entirely, rather than sent with a placeholder
// value.
void HeroAPI::GetHeroGamestate(std::optional<int64_t> heroType, Success success, Failure failure, bool retry) {
    const RemoteParameters parameters = heroType ? RemoteParameters{{"hero_type", *heroType}} : RemoteParameters();
    Call("game/hero/gamestate/", parameters, success, failure, OverSocket(retry));
}

// Hiring the same hero again through a retry must not count as a second hire, hence
// `mustTakeEffectOnce`.
void HeroAPI::HireHero(int heroType, Success success, Failure failure, bool retry) {
    Call("game/hero/hire/", {{"hero_type", heroType}}, success, failure, {.retry = retry, .mustTakeEffectOnce = true});
}

// Sends the costs as the caller knows them along with the amount to heal, so the request states
// the price that it was based on.
void HeroAPI::HealHero(int heroType, int healAmount, const std::vector<Ref<Reward>>& costs, Success success,
                       Failure failure, bool retry) {
    Call("game/hero/heal_hero_v2/",
         {{"hero_type", heroType}, {"heal_amount", healAmount}, {"expected_costs", ExpectedCosts(costs)}}, success,
         failure, {.retry = retry, .mustTakeEffectOnce = true});
}

// Some paths in this file end with a slash and others don't. Keep each one as it is, and don't
// derive a new one from its neighbours.
void HeroAPI::SpeedupHeroHeal(int heroType, Success success, Failure failure, bool retry) {
    Call("game/hero/speedup_hero_heal", {{"hero_type", heroType}}, success, failure,
         {.retry = retry, .mustTakeEffectOnce = true});
}

// The completion date is passed on as the caller gave it, so it should be the one of the timer
// that the tokens are meant for.
void HeroAPI::SpeedupHeroHealWithTokens(int heroType, int speedupTokenId, int64_t amount,
                                        int64_t expectedCompletionDate, Success success, Failure failure, bool retry) {
    Call("game/hero/speedup_hero_heal_with_tokens",
         {{"hero_type", heroType},
          {"speedup_token_id", speedupTokenId},
          {"amount", amount},
          {"expected_completion_date", expectedCompletionDate}},
         success, failure, {.retry = retry, .mustTakeEffectOnce = true});
}

// The items travel as JSON text in a single parameter, so the map can have any number of entries.
void HeroAPI::FeedHero(int heroType, const ItemAmounts& items, Success success, Failure failure, bool retry) {
    Call("game/hero/feed_experience_items/", {{"hero_type", heroType}, {"counter_unit_amount_map", ToJson(items)}},
         success, failure, {.retry = retry, .mustTakeEffectOnce = true});
}

// `nextTier` is the tier to reach, not the current one, and nothing is added to it here. For a
// hero going from tier 2 to tier 3, pass 3.
void HeroAPI::TierHero(int heroType, int nextTier, bool usePoints, const ItemAmounts& items, Success success,
                       Failure failure, bool retry) {
    Call("game/hero/tier_up/",
         {{"hero_type", heroType},
          {"expected_tier", nextTier},
          {"use_points", usePoints},
          {"counter_unit_amount_map", ToJson(items)}},
         success, failure, {.retry = retry, .mustTakeEffectOnce = true});
}

void HeroAPI::BuyTierSpeedup(int heroType, int nextTier, Success success, Failure failure, bool retry) {
    Call("game/hero/speedup_tier_up/", {{"hero_type", heroType}, {"expected_tier", nextTier}}, success, failure,
         {.retry = retry, .mustTakeEffectOnce = true});
}

void HeroAPI::SpeedupTierUpWithTokens(int heroType, int nextTier, int speedupTokenId, int amount,
                                      int64_t expectedCompletionDate, Success success, Failure failure, bool retry) {
    Call("game/hero/speedup_tier_up_with_tokens/",
         {{"hero_type", heroType},
          {"expected_tier", nextTier},
          {"speedup_token_id", speedupTokenId},
          {"amount", amount},
          {"expected_completion_date", expectedCompletionDate}},
         success, failure, {.retry = retry, .mustTakeEffectOnce = true});
}

// Like the items in `FeedHero`, the resources are packed into one JSON parameter.
void HeroAPI::SpeedupTierUpWithResources(int heroType, int nextTier, const Dictionary<int, int>& resources,
                                         Success success, Failure failure, bool retry) {
    Call("game/hero/speedup_tier_up_with_resources",
         {{"hero_type", heroType}, {"expected_tier", nextTier}, {"resources", ToJson(resources)}}, success, failure,
         {.retry = retry, .mustTakeEffectOnce = true});
}

void HeroAPI::SpeedupTierUpWithRewardedVideo(const std::string& videoTicketId, int heroType, int nextTier,
                                             int64_t expectedCompletionDate, Success success, Failure failure,
                                             bool retry) {
    // A ticket can only be used once. So a repeated call can't shorten the timer twice, and doesn't need
    // `mustTakeEffectOnce`.
    Call("game/hero/speedup_tier_up_with_rewarded_video",
         {{"ticket_id", videoTicketId},
          {"hero_type", heroType},
          {"expected_tier", nextTier},
          {"expected_completion_date", expectedCompletionDate}},
         success, failure, OverSocket(retry));
}

// The only call here that uses neither `mustTakeEffectOnce` nor `OverSocket`. It still names the
// expected tier, so a repeated call refers to the same tier and not to the one after it.
void HeroAPI::CompleteTierUp(int heroType, int nextTier, Success success, Failure failure, bool retry) {
    Call("game/hero/complete_tier_up/", {{"hero_type", heroType}, {"expected_tier", nextTier}}, success, failure,
         {.retry = retry});
}

// Follows the pattern of `TierHero`: the caller passes the rank to reach. No items are sent, only
// whether to use points.
void HeroAPI::RankUp(int heroType, int nextRank, bool usePoints, Success success, Failure failure, bool retry) {
    Call("game/hero/rank_up/", {{"hero_type", heroType}, {"expected_rank", nextRank}, {"use_points", usePoints}},
         success, failure, {.retry = retry, .mustTakeEffectOnce = true});
}

// The call states the complete assignment, so sending it twice asks for the same post again
// instead of adding something.
void HeroAPI::AssignHero(int heroType, bool defending, int postId, Success success, Failure failure, bool retry) {
    Call("game/hero/assign_hero", {{"hero_type", heroType}, {"defending", defending}, {"post_id", postId}}, success,
         failure, OverSocket(retry));
}

void HeroAPI::UnassignHero(int heroType, Success success, Failure failure, bool retry) {
    Call("game/hero/unassign_hero", {{"hero_type", heroType}}, success, failure, OverSocket(retry));
}

// The key is `starting_hero_type` here, not `hero_type` as in the other calls.
void HeroAPI::ChooseStartingHero(int heroType, Success success, Failure failure, bool retry) {
    Call("game/hero/choose_starting_hero", {{"starting_hero_type", heroType}}, success, failure, OverSocket(retry));
}

} // namespace Pellory
