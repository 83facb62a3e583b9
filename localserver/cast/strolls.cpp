#include "localserver/cast/deeds.h"
#include "localserver/cast/outings.h"
#include "localserver/common/prerequisites.h"
#include "localserver/core/feature.h"

#include <algorithm>

// The neighbours send heroes to jobs and lobbies in the city.

namespace LocalServer {
namespace {

constexpr const char* strollEvent = "stroll";
constexpr int secondsBetween = 20;
constexpr int secondsInLobby = 60;

/// Whether the site is an unoccupied job or lobby of level 1, and not on an instanced floor.
bool IsInviting(const ValueDictionary& site) {
    const bool isOpen =
        site.At("object_type") == Value(SiteType::Job) || site.At("object_type") == Value(SiteType::Lobby);
    return isOpen && !IsInstanced(site) && site.At("level") == Value(1) && site.Get("owner_user_id").IsNull();
}

/// Returns the marches that are on their way to the site.
std::vector<ValueDictionary> MarchesTo(State& state, const ObjectKey& site) {
    std::vector<ValueDictionary> marches = AllObjects(state, marchesKind);
    std::erase_if(marches, [&](const ValueDictionary& march) {
        return IsStationed(march) || IsReturning(march) || DestinationOf(march) != site;
    });
    return marches;
}

/// Whether a player's march is on its way to the site. A neighbour must not go there then, because the player would
/// take them for an attacker.
bool IsPlayerComing(State& state, const ValueDictionary& site) {
    return std::ranges::any_of(MarchesTo(state, ObjectKey(site)),
                               [&](const ValueDictionary& march) { return !IsNeighbour(OwnerOf(state, march)); });
}

void GiveWay(Call& call, const Player& player) {
    const ObjectKey key(marchType, call.answer.At("request_march_id").As<int64_t>());
    const ValueDictionary own = FindObject(call.state, marchesKind, key).value();
    for (const ValueDictionary& march : MarchesTo(call.state, DestinationOf(own))) {
        const Player other = OwnerOf(call.state, march);
        if (other.Id() != player.Id() && IsNeighbour(other) && IntentOf(march) == Intent::Gathering)
            ScheduleDeed(other, 0, "game/world/recall_user_march",
                         {{"march_type", marchType}, {"march_id", march.At("object_id")}});
    }
}

bool HasTimeToGo(const Player& neighbour) {
    return IsUnfolded(neighbour, "REALM") && MarchesOf(neighbour).empty() && CanGoOut(neighbour);
}

/// Schedules an outing for the next neighbour who has time. It is a separate event, so that the other neighbours still
/// get their turns if this neighbour's call is refused.
void SendNextOut(State& state) {
    if (state.isQuiet || Player::Playing(state).empty())
        return;
    const int turn = state.NextId("strolls");
    const std::vector<Player> neighbours = AllNeighbours(state);
    for (size_t passedOver = 0; passedOver < neighbours.size(); ++passedOver) {
        const Player& neighbour = neighbours[(turn + passedOver) % neighbours.size()];
        if (HasTimeToGo(neighbour))
            return neighbour.Schedule(state.Now(), strollEvent, {{"turn", turn}});
    }
}

void Stroll(const Player& neighbour, const ValueDictionary& arguments) {
    std::vector<ValueDictionary> sites = SitesAround(neighbour);
    std::erase_if(
        sites, [&](const ValueDictionary& site) { return !IsInviting(site) || IsPlayerComing(neighbour.state, site); });
    const std::vector<int> heroes = HeroesToSend(neighbour);
    if (sites.empty() || heroes.empty())
        return;
    const auto turn = arguments.At("turn").As<size_t>();
    const ValueDictionary& site = sites[turn * 7 % sites.size()];
    const bool isJob = site.At("object_type") == Value(SiteType::Job);
    // The neighbour's heroes take turns, so that players see different ones in the city.
    const ValueDictionary march =
        SendHero(neighbour, heroes[turn / 5 % heroes.size()], site, isJob ? Intent::Gathering : Intent::Idle);
    if (!isJob)
        CallBack(neighbour, secondsInLobby, march);
}

const Feature feature([](Game& game) {
    game.AddRecurringEvent("neighbours_stroll", secondsBetween, SendNextOut);
    game.AddEvent(strollEvent, Stroll);
    game.AddReaction("game/world/send_user_reusable_march", GiveWay);
});

} // namespace
} // namespace LocalServer
