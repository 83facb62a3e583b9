#include "localserver/cast/households.h"

#include "localserver/cast/deeds.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/heroes/healing.h"
#include "localserver/heroes/heroes.h"
#include "localserver/timers/timer.h"
#include "runtime/format.h"

// The neighbours regularly heal their heroes, and their resources return to the usual amounts.

namespace LocalServer {
namespace {

constexpr int secondsBetweenTurns = 45;

/// Makes the neighbour heal one hero, unless one of their heroes is being healed already.
void HealOneHero(const Player& neighbour) {
    if (Timer::CountRunning(neighbour, TimerType::HeroHealing) > 0)
        return;
    for (const auto& [type, record] : neighbour.Rows("user_heroes")) {
        const DictionaryRef hero = record.AsDictionary();
        const bool isAtHome = hero.At("active") == Value(true) && hero.Get("location_id").IsNull();
        if (isAtHome && hero.At("health").As<int>() < MaxHealthOf(hero))
            return ScheduleDeed(neighbour, /*seconds=*/0, "game/hero/heal_hero_v2/", ParametersToHeal(hero));
    }
}

/// Restores the resources of one neighbour, and has them heal a hero. The neighbours take turns.
void LookAfterNextHousehold(State& state) {
    if (state.isQuiet)
        return;
    const Player neighbour = NextNeighbour(state, "households");
    ResetResources(neighbour);
    HealOneHero(neighbour);
}

const Feature feature([](Game& game) {
    game.AddRecurringEvent("households", secondsBetweenTurns, LookAfterNextHousehold);
});

} // namespace

void ResetResources(const Player& neighbour) {
    const Value& description = World::Setting("neighbours").Get(ToText(neighbour.Id()));
    for (const auto& [resource, amount] : description.Get("savings").AsDictionary())
        neighbour.RequireRow("resources", resource)["amount"] = amount;
}

} // namespace LocalServer
