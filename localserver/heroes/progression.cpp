#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/heroes/heroes.h"
#include "localserver/timers/timer.h"
#include "runtime/format.h"
#include "runtime/text.h"

#include <algorithm>

namespace LocalServer {
namespace {

/// Answers with all heroes of the player, even if the client asks for only one. Some functions below also answer with
/// this, if the client repeats a call that has already taken effect. The answer would otherwise lack the heroes, since
/// the repeated call changes nothing.
void AnswerWithUnchangedHeroes(Call& call, const Player& player) {
    for (const char* member : {"user_heroes", "hero_tier_timer", "hero_healing_timers"})
        call.answer[member] = player.Saved().Get(member);
}

void RequireNotHired(const Player& player, int heroType) {
    if (IsHired(player.Row("user_heroes", heroType)))
        throw Refusal("This Razeze already lives with you.");
}

/// Hires a hero for whom the player has enough shards. The player keeps the shards.
void HireWithShards(Call& call, const Player& player) {
    const int heroType = call.Int("hero_type");
    const DictionaryRef hero = player.RequireRow("user_heroes", heroType, "You haven't met this Razeze yet.");
    const bool isRepeatedCall = hero.At("active").As<bool>();
    if (isRepeatedCall)
        return AnswerWithUnchangedHeroes(call, player);
    if (hero.At("shards").As<int>() < hero.At("rank_shards_end").As<int>())
        throw Refusal("To invite this Razeze, you need more of their Pops (tokens).");
    // The hero gets no bedroom yet. The player can choose one afterwards.
    Hire(player, heroType);
}

/// Gives the player their first hero, whom they choose from "starting_hero_choices" in the configuration. They need no
/// shards for this.
void ChooseStartingHero(Call& call, const Player& player) {
    const int heroType = call.Int("starting_hero_type");
    const ListRef choices = World::Setting("config").Get("starting_hero_choices").AsList();
    if (std::ranges::count(choices, Value(heroType)) == 0)
        throw Refusal("You can't choose this Razeze as your first one. Choose another Razeze.");
    if (!player["starting_hero"].IsNull())
        throw Refusal("You've already chosen your first Razeze.");
    RequireNotHired(player, heroType);
    player["starting_hero"] = heroType;
    HireWithBedroom(player, heroType);
}

/// Returns the items and their amounts in the call's parameter "counter_unit_amount_map".
std::vector<Reward> ItemsInCall(const Call& call) {
    std::vector<Reward> items;
    for (const auto& [id, amount] : call.Parsed<DictionaryRef>("counter_unit_amount_map")) {
        const auto item = TryParse<int>(id);
        const auto count = amount.TryAs<int64_t>();
        if (!item || !count || *count < 0)
            throw Refusal("Something went wrong in the game. Please restart it and try again. (Error: invalid "
                          "counter_unit_amount_map)");
        items.push_back({RewardType::Item, *item, *count});
    }
    return items;
}

/// Uses up items to give a hero experience, but only as many as the hero needs for the highest level of their tier. If
/// the last used item gives more than needed, the rest counts towards the next tier.
void GiveExperienceItems(Call& call, const Player& player) {
    const DictionaryRef hero = HiredHero(call, player);
    const auto previousExperience = hero.At("experience").As<int64_t>();
    const int64_t neededExperience = ExperienceToLastLevelOfTier(hero);
    if (neededExperience <= 0)
        throw Refusal("This Razeze needs a higher tier to reach the next level.");
    int64_t gained = 0;
    for (Reward item : ItemsInCall(call)) {
        const Value& definition = World::RequireRow("items", item.id);
        const auto experiencePerItem = definition.Get("value").AsOrDefault<int64_t>();
        if (definition.Get("type") != Value(ItemType::Experience) || experiencePerItem < 1)
            throw Refusal("Razezes don't get experience from this item.");
        const int64_t stillNeeded = std::max<int64_t>(neededExperience - gained, 0);
        const int64_t neededItems = (stillNeeded + experiencePerItem - 1) / experiencePerItem; // Rounded up.
        item.amount = std::min(item.amount, neededItems);
        Charge(player, item);
        gained += item.amount * experiencePerItem;
    }
    if (gained == 0)
        throw Refusal("Choose at least one item that gives experience.");
    SetExperience(player, hero, previousExperience + gained);
}

/// Returns the items that a tier costs.
std::vector<Reward> ItemCostsOf(const Value& tier) {
    std::vector<Reward> costs;
    for (const Value& cost : tier.Get("tier_costs").AsOrDefault<ListRef>())
        costs.push_back(Reward::Read(cost));
    return costs;
}

void FinishTierUp(const Player& player, const Timer& tierUp) {
    SetTier(player, FindOrAddHero(player, tierUp.SubjectId()), tierUp.Level());
    tierUp.End();
}

void StartTierUp(Call& call, const Player& player) {
    const DictionaryRef hero = HiredHero(call, player);
    const int currentTier = hero.At("hero_tier").As<int>(), nextTier = currentTier + 1;
    // If the client repeats a call that has already taken effect, the hero is on the way to the expected tier, or has
    // already reached it.
    const bool isUnderWay = Timer::IsRunning(player, TimerType::HeroTier, call.Int("hero_type"));
    const bool isRepeatedCall = call.Int("expected_tier") == (isUnderWay ? nextTier : currentTier);
    if (isRepeatedCall)
        return AnswerWithUnchangedHeroes(call, player);
    const Value& definition = TierRow(hero, nextTier);
    if (!definition.Get("active").AsOr(false))
        throw Refusal("This Razeze has already reached the highest tier.");
    call.Expect("expected_tier", nextTier);
    if (Timer::CountRunning(player, TimerType::HeroTier) > 0)
        throw Refusal("You're already raising another Razeze's tier. Wait until that's finished.");
    if (hero.At("level").As<int>() < definition.Get("level_required").AsOrDefault<int>())
        throw Refusal(Format("This Razeze needs level {0} for the next tier.", definition.Get("level_required")));
    const std::vector<Reward> itemCosts = ItemCostsOf(definition);
    if (ItemsInCall(call) != itemCosts)
        throw Refusal("The price of this tier has changed. Restart the game to see the new price.");
    Charge(player, CostsOf(definition)); // Doesn't include `itemCosts`.
    Charge(player, itemCosts);
    Timer::Start(player, TimerType::HeroTier, {{"hero_type", hero.At("hero_type")}, {"expected_value", nextTier}},
                 definition.Get("cost_time").AsOrDefault<int>());
}

Timer RequireTierUp(const Call& call, const Player& player) {
    const Timer tierUp(player, TimerType::HeroTier, call.Int("hero_type"));
    call.Expect("expected_tier", tierUp.Level());
    return tierUp;
}

void SpeedUpWithResources(Call& call, const Player& player) {
    const Timer tierUp = RequireTierUp(call, player);
    tierUp.ChargeResourcesToEnd(call.Parsed<DictionaryRef>("resources"));
    FinishTierUp(player, tierUp);
}

void SpeedUpWithTokens(Call& call, const Player& player) {
    const Timer tierUp = RequireTierUp(call, player);
    tierUp.ShortenWithTokens(call);
    if (tierUp.IsDue())
        FinishTierUp(player, tierUp);
}

/// Raises the hero's rank, which takes no time. The player must have enough shards for it, but keeps them.
void RankUp(Call& call, const Player& player) {
    const DictionaryRef hero = HiredHero(call, player);
    const int currentRank = hero.At("hero_rank").As<int>(), nextRank = currentRank + 1;
    // If the client repeats a call that has already taken effect, the hero has reached the expected rank.
    const bool isRepeatedCall = call.Int("expected_rank") == currentRank;
    if (isRepeatedCall)
        return AnswerWithUnchangedHeroes(call, player);
    const Value& definition = World::RequireRow("hero_ranks", call.Int("hero_type")).Get(ToText(nextRank));
    if (!definition.Get("active").AsOr(false))
        throw Refusal("This Razeze's talents are already at their highest level.");
    call.Expect("expected_rank", nextRank);
    if (hero.At("hero_tier").As<int>() < definition.Get("tier_required").AsOrDefault<int>())
        throw Refusal("To improve this Razeze's talents further, first raise the Razeze to a higher tier.");
    if (hero.At("shards").As<int>() < definition.Get("shards_required").As<int>())
        throw Refusal("To improve this Razeze's talents, you need more of this Razeze's Pops (tokens).");
    SetRank(hero, nextRank);
}

const Feature feature([](Game& game) {
    game.AddCall("game/hero/gamestate/", AnswerWithUnchangedHeroes);
    game.AddCall("game/hero/hire/", HireWithShards);
    game.AddCall("game/hero/choose_starting_hero", ChooseStartingHero);
    game.AddCall("game/hero/feed_experience_items/", GiveExperienceItems);
    game.AddCall("game/hero/tier_up/", StartTierUp);
    game.AddCall("game/hero/speedup_tier_up_with_resources", SpeedUpWithResources);
    game.AddCall("game/hero/speedup_tier_up_with_tokens/", SpeedUpWithTokens);
    game.AddCall("game/hero/rank_up/", RankUp);
    Timer::OnDue(game, TimerType::HeroTier, FinishTierUp);
});

} // namespace
} // namespace LocalServer
