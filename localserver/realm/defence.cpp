/*
 * Lets crewmates help to defend a player's home, and picks the owner's own heroes who can defend
 * it. No list of helpers is kept: a helper is a march whose intent is to defend, whose destination
 * is the home and which isn't returning, so each question is answered by searching the marches. A
 * helper passes `CheckDefenceAndDropShield` before setting out, is counted by `JoinDefence`, and
 * is tested again by `StayToDefend` on arrival, since the home or the crew may have changed
 * meanwhile.
 */
#include "localserver/realm/defence.h"

#include "localserver/chat/notices.h"
#include "localserver/core/feature.h"
#include "localserver/groups/crews.h"
#include "localserver/realm/shields.h"
#include "localserver/timers/timer.h"
#include "runtime/sort.h"

#include <algorithm>

namespace LocalServer {
namespace {

// Helpers who are still on the way count too, so three marches under way already fill the home.
constexpr int maxHelpers = 3;

// The first test matters: without it, two players who both have no crew would count as crewmates.
bool AreCrewmates(const Player& one, const Player& other) {
    return CrewIdOf(one) && CrewIdOf(one) == CrewIdOf(other);
}

/// Whether the march defends that home or is on the way there to do so. A helper who returns to their own home isn't.
bool IsDefending(const DictionaryRef& march, const DictionaryRef& home) {
    return IntentOf(march) == Intent::Defend && DestinationOf(march) == ObjectKey(home) && !IsReturning(march);
}

// Includes marches that haven't arrived yet. `HelpersAt` narrows the result to those that have.
std::vector<DictionaryRef> MarchesDefending(State& state, const DictionaryRef& home) {
    std::vector<DictionaryRef> marches = AllObjects(state, marchesKind);
    std::erase_if(marches, [&](const DictionaryRef& march) { return !IsDefending(march, home); });
    return marches;
}

// The client names the march, so it must be checked against the caller's own home. Otherwise, a
// player could send back marches that have nothing to do with them.
void SendHelperBack(Call& call, const Player& player) {
    const DictionaryRef home = HomeOf(player);
    const auto march = FindObject(call.state, marchesKind, {call.Int("march_type"), call.Long("march_id")});
    if (!march || !IsDefending(*march, home))
        throw Refusal("This Razeze is no longer defending your home.");
    const Player helper = OwnerOf(call.state, *march);
    GoHome(helper, *march);
    // The notice goes to the helper's owner, because the caller already sees the change in the
    // answer.
    Notify(helper, NoticeType::DefenderReturned, {{"march_id", march->At("object_id")}});
    call.answer["world_state"] = WorldStateOf(player);
}

const Feature feature([](Game& game) { game.AddCall("game/world/return_other_user_march", SendHelperBack); });

} // namespace

// All refusals come before the shield is dropped, so a player whose call is refused keeps their
// shield.
void CheckDefenceAndDropShield(const Player& player, const DictionaryRef& home) {
    if (!AreCrewmates(player, OwnerOf(player.state, home)))
        throw Refusal("You can only help to defend the homes of your Crewmates.");
    const std::vector<DictionaryRef> helpers = MarchesDefending(player.state, home);
    if (std::ranges::any_of(helpers,
                            [&](const auto& march) { return march.At("owner_user_id") == Value(player.Id()); }))
        throw Refusal("One of your Razezes is already helping to defend this home.");
    if (helpers.size() >= maxHelpers)
        throw Refusal("Enough Razezes are already helping to defend this home, so your Razeze can't join them.");
    // A player who helps to defend another home loses their own shield.
    DropShield(player);
}

// The march must already be saved with its intent and destination, because the update at the end
// finds helpers by searching the saved marches.
void JoinDefence(State& state, const DictionaryRef& march, const DictionaryRef& home) {
    SetDetail(march, Detail::ActivityId, home.At("object_id"));
    SetDetail(march, Detail::ActivityOwnerId, home.At("owner_user_id"));
    UpdateDefenceHelperCount(state, home);
}

// If the result is false, the march is left unchanged, and the caller must decide where it goes.
bool StayToDefend(const Player& helper, const DictionaryRef& march, const DictionaryRef& home) {
    if (HasHomeMoved(home, march) || !AreCrewmates(helper, OwnerOf(helper.state, home)))
        return false;
    StationAtSite(march, home);
    return true;
}

// Counts afresh instead of adding or subtracting one, so extra calls do no harm.
void UpdateDefenceHelperCount(State& state, const DictionaryRef& home) {
    SetComponent(home, ComponentType::MaxHelpers, maxHelpers);
    SetComponent(home, ComponentType::HelperCount, static_cast<int>(MarchesDefending(state, home).size()));
}

std::vector<DictionaryRef> DefendersAtHome(const Player& player) {
    std::vector<DictionaryRef> defenders;
    for (const auto& [type, hero] : player.Rows("user_heroes")) {
        if (hero.Get("defending") != Value(true))
            continue;
        // A hero without a location isn't out in the city.
        const bool isAtHome = hero.Get("location_id").IsNull();
        const bool isExhausted = hero.Get("health").As<int>() <= 0;
        if (isAtHome && !isExhausted && !Timer::IsRunning(player, TimerType::HeroHealing, std::stoi(type)))
            defenders.push_back(hero.AsDictionary());
    }
    // The healthiest hero comes first. The heroes face an attacker one after the other, and a fight has only a few
    // rounds, so the last heroes may not take part.
    SortBy(defenders, [](const DictionaryRef& hero) { return -hero.At("health").As<int>(); });
    return defenders;
}

std::vector<DictionaryRef> HelpersAt(State& state, const DictionaryRef& home) {
    std::vector<DictionaryRef> helpers = MarchesDefending(state, home);
    std::erase_if(helpers, std::not_fn(IsStationed));
    return helpers;
}

// Compares the crews as they are now. If this ran before the player had left, both would still be
// crewmates and no march would be sent home.
void EndDefenceOfFormerCrewmates(const Player& player) {
    for (const DictionaryRef& march : AllObjects(player.state, marchesKind)) {
        if (IntentOf(march) != Intent::Defend || IsReturning(march))
            continue;
        const Player helper = OwnerOf(player.state, march);
        const int defendedPlayerId = march.At("destination_site_object_id").As<int>(); // A home has its owner's id.
        const Player defendedPlayer(player.state, defendedPlayerId);
        const bool concernsPlayer = helper.Id() == player.Id() || defendedPlayer.Id() == player.Id();
        if (concernsPlayer && !AreCrewmates(helper, defendedPlayer))
            GoHome(helper, march);
    }
}

} // namespace LocalServer
