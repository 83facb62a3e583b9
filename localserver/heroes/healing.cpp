/*
 * Heals hired heroes over time for a price. StartHealing checks the call, charges the costs and
 * starts a timer that holds the health to reach, so the restored health counts only once healing
 * ends. Whether the timer runs out or the player ends it early with points or tokens,
 * FinishHealing writes that health to the hero and ends the timer. ParametersToHeal uses the same
 * cost functions as StartHealing, so both arrive at the same price.
 */
#include "localserver/heroes/healing.h"

#include "localserver/common/attributes.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/heroes/heroes.h"
#include "localserver/timers/timer.h"
#include "runtime/json.h"

#include <cmath>

namespace LocalServer {
namespace {

/// Returns what restoring this much health costs, or how long it takes without bonuses. The result is computed in
/// single precision, as in the client.
float ScaleFrom10000Health(const Value& amountFor10000Health, int healthToRestore) {
    return amountFor10000Health.As<float>() / 10000 * static_cast<float>(healthToRestore);
}

// An amount of 150 per 10000 health, with 2500 health to restore, gives 37.5, which is rounded
// down to 37. A cost that rounds down to 0 stays in the list, so the expected costs must contain
// its row too.
std::vector<Reward> CostsOfHealing(const Value& heroDefinition, int healthToRestore) {
    std::vector<Reward> costs;
    const std::string costId = heroDefinition.Get("hero_heal_cost_id").ToString();
    for (const Value& costOf10000Health : World::Table("hero_heal_costs").Get(costId).AsOrDefault<ListRef>()) {
        Reward cost = Reward::Read(costOf10000Health);
        cost.amount =
            static_cast<int64_t>(std::floor(ScaleFrom10000Health(costOf10000Health.Get("amount"), healthToRestore)));
        costs.push_back(cost);
    }
    return costs;
}

/// Returns the costs in the form of the parameter "expected_costs", such as [[2,1,150],[3,77,2]]. The numbers in a row
/// are the type, the id and the amount.
ListRef ToRows(const std::vector<Reward>& costs) {
    const ListRef rows;
    for (const Reward& cost : costs)
        rows.Add(ListRef{cost.type, cost.id, cost.amount});
    return rows;
}

void StartHealing(Call& call, const Player& player) {
    const DictionaryRef hero = HiredHero(call, player);
    const int heroType = call.Int("hero_type"), healthToRestore = call.Int("heal_amount"),
              health = hero.At("health").As<int>();
    if (!hero.Get("location_id").IsNull())
        throw Refusal("This Razeze isn't at home, so they can't destress. Call them home first.");
    // A hero with 700 of 1000 health can restore 1 to 300. At full health the upper limit is 0, so
    // any amount is refused.
    if (healthToRestore < 1 || healthToRestore > MaxHealthOf(hero) - health)
        throw Refusal("This Razeze's health has changed in the meantime. Please try again.");
    if (Timer::IsRunning(player, TimerType::HeroHealing, heroType))
        throw Refusal("This Razeze is already destressing.");
    // The bonus is a float, so the sum may have a fraction. The cast below drops it: 2.5 slots let
    // two heroes heal at a time.
    const float slots =
        World::Setting("config").Get("base_hero_healing_slots").As<float>() + Attribute(player, "hero_healing_slots");
    if (Timer::CountRunning(player, TimerType::HeroHealing) >= static_cast<int>(slots))
        throw Refusal("All beds for destressing are in use. Wait until another Razeze has destressed.");
    const Value& definition = World::RequireRow("hero", heroType);
    const std::vector<Reward> costs = CostsOfHealing(definition, healthToRestore);
    // This comes before the charge, so that the player doesn't pay a price other than the one the
    // client sent.
    if (call.Parsed<ListRef>("expected_costs") != ToRows(costs))
        throw Refusal("The price of destressing has changed. Restart the game to see the new price.");
    Charge(player, costs);
    const float baseSeconds = ScaleFrom10000Health(definition.Get("hero_heal_time"), healthToRestore);
    // The timer holds the final health, not the amount: 700 health and 300 to restore give 1000.
    // ChangeHealth in heroes.cpp adjusts this number if the hero's health changes in the meantime.
    Timer::Start(player, TimerType::HeroHealing,
                 {{"hero_type", heroType}, {"expected_value", health + healthToRestore}},
                 ShortenedDuration(player, baseSeconds, "healing_speed"));
}

void FinishHealing(const Player& player, const Timer& heal) {
    const int heroType = heal.SubjectId(), healthAfterwards = heal.Level();
    FindOrAddHero(player, heroType)["health"] = healthAfterwards;
    heal.End();
}

Timer RequireHealing(const Call& call, const Player& player) {
    return {player, TimerType::HeroHealing, call.Int("hero_type")};
}

void SpeedUpWithPoints(Call& call, const Player& player) {
    const Timer heal = RequireHealing(call, player);
    heal.ChargePointsToEnd();
    FinishHealing(player, heal);
}

void SpeedUpWithTokens(Call& call, const Player& player) {
    const Timer heal = RequireHealing(call, player);
    heal.ShortenWithTokens(call);
    // The tokens may cover only a part of the remaining time. The timer then goes on, and OnDue
    // leads to FinishHealing later.
    if (heal.IsDue())
        FinishHealing(player, heal);
}

const Feature feature([](Game& game) {
    game.AddCall("game/hero/heal_hero_v2/", StartHealing);
    game.AddCall("game/hero/speedup_hero_heal", SpeedUpWithPoints);
    game.AddCall("game/hero/speedup_hero_heal_with_tokens", SpeedUpWithTokens);
    Timer::OnDue(game, TimerType::HeroHealing, FinishHealing);
});

} // namespace

DictionaryRef ParametersToHeal(const DictionaryRef& hero) {
    const int missingHealth = MaxHealthOf(hero) - hero.At("health").As<int>();
    const Value& definition = World::RequireRow("hero", hero.At("hero_type").As<int>());
    return {{"hero_type", hero.At("hero_type")},
            {"heal_amount", missingHealth},
            {"expected_costs", Json::Write(ToRows(CostsOfHealing(definition, missingHealth)))}};
}

} // namespace LocalServer
