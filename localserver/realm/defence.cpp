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

constexpr int capComponent = 10, sizeComponent = 11;
constexpr int helpersAtOnce = 3;

bool AreCrewmates(const Player& one, const Player& other) {
    return CrewIdOf(one) && CrewIdOf(one) == CrewIdOf(other);
}

/// Whether the march defends that home or is on the way there to do so.
bool IsFor(const ValueDictionary& march, const ValueDictionary& home) {
    return IntentOf(march) == Intent::Defend && DestinationOf(march) == ObjectKey(home);
}

std::vector<ValueDictionary> MarchesFor(State& state, const ValueDictionary& home) {
    std::vector<ValueDictionary> marches = AllObjects(state, marchesKind);
    std::erase_if(marches, [&](const ValueDictionary& march) { return !IsFor(march, home); });
    return marches;
}

void SendHelperBack(Call& call, const Player& player) {
    const ValueDictionary home = HomeOf(player);
    const auto march = FindObject(call.state, marchesKind, {call.Int("march_type"), call.Long("march_id")});
    if (!march || !IsFor(*march, home))
        throw Refusal("This Razeze is no longer defending your home.");
    const Player helper = OwnerOf(call.state, *march);
    GoHome(helper, *march);
    Notify(helper, NoticeType::DefenderReturned, {{"march_id", march->At("object_id")}});
    call.answer["world_state"] = WorldStateOf(player);
}

const Feature feature([](Game& game) { game.AddCall("game/world/return_other_user_march", SendHelperBack); });

} // namespace

void PrepareDefence(const Player& player, const ValueDictionary& home) {
    if (!AreCrewmates(player, OwnerOf(player.state, home)))
        throw Refusal("You can only help to defend the homes of your Crewmates.");
    const std::vector<ValueDictionary> helpers = MarchesFor(player.state, home);
    if (std::ranges::any_of(helpers,
                            [&](const auto& march) { return march.At("owner_user_id") == Value(player.Id()); }))
        throw Refusal("One of your Razezes is already helping to defend this home.");
    if (helpers.size() >= helpersAtOnce)
        throw Refusal("Enough Razezes are already helping to defend this home, so your Razeze can't join them.");
    DropShield(player);
}

void JoinDefence(State& state, const ValueDictionary& march, const ValueDictionary& home) {
    SetDetail(march, Detail::ActivityId, home.At("object_id"));
    SetDetail(march, Detail::ActivityOwnerId, home.At("owner_user_id"));
    UpdateDefence(state, home);
}

bool StayToDefend(const Player& helper, const ValueDictionary& march, const ValueDictionary& home) {
    if (!IsInPlace(home, march) || !AreCrewmates(helper, OwnerOf(helper.state, home)))
        return false;
    StationIn(march, Station::Site, home);
    return true;
}

void UpdateDefence(State& state, const ValueDictionary& home) {
    SetComponent(home, capComponent, helpersAtOnce);
    SetComponent(home, sizeComponent, static_cast<int>(MarchesFor(state, home).size()));
}

std::vector<ValueDictionary> DefendersAtHome(const Player& player) {
    std::vector<ValueDictionary> defenders;
    for (const auto& [type, hero] : player.Rows("user_heroes")) {
        if (hero.Get("defending") == Value(true) && hero.Get("location_id").IsNull() &&
            hero.Get("health").As<int>() > 0 && !Timer::IsRunning(player, TimerType::HeroHealing, std::stoi(type)))
            defenders.push_back(hero.AsDictionary());
    }
    // The healthiest hero comes first. The heroes face an attacker one after the other, and a fight has only a few
    // rounds, so the last heroes may not take part.
    SortBy(defenders, [](const ValueDictionary& hero) { return -hero.At("health").As<int>(); });
    return defenders;
}

std::vector<ValueDictionary> HelpersAt(State& state, const ValueDictionary& home) {
    std::vector<ValueDictionary> helpers = MarchesFor(state, home);
    std::erase_if(helpers, std::not_fn(IsStationed));
    return helpers;
}

void EndFormerDefence(const Player& player) {
    for (const ValueDictionary& march : AllObjects(player.state, marchesKind)) {
        if (IntentOf(march) != Intent::Defend || IsReturning(march))
            continue;
        const Player helper = OwnerOf(player.state, march);
        const Player helped(player.state, march.At("destination_site_object_id").As<int>());
        if ((helper.Id() == player.Id() || helped.Id() == player.Id()) && !AreCrewmates(helper, helped))
            GoHome(helper, march);
    }
}

} // namespace LocalServer
