#include "localserver/cast/outings.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"

#include <algorithm>

// The neighbours come and go in the city.

namespace LocalServer {
namespace {

constexpr int secondsBetween = 20;
constexpr int secondsInLobby = 60;
/// The city opens with this level of the Living Room.
constexpr int livingRoomId = 1, levelOfCity = 2;

/// Where one of them could go now, alone and without research.
bool IsInviting(const ValueDictionary& site) {
    const bool isOpen =
        site.At("object_type") == Value(SiteType::Job) || site.At("object_type") == Value(SiteType::Lobby);
    return isOpen && !IsInstanced(site) && site.At("level") == Value(1) && site.Get("owner_user_id").IsNull();
}

void Stroll(State& state) {
    if (state.isQuiet)
        return;
    const int turn = state.NextId("strolls");
    const std::vector<std::string> ids = World::Setting("neighbours").AsDictionary().Keys();
    const Player neighbour(state, std::stoi(ids[turn % ids.size()]));
    std::vector<ValueDictionary> sites = SitesAround(neighbour);
    std::erase_if(sites, [](const ValueDictionary& site) { return !IsInviting(site); });
    const bool mayGoOut = neighbour.Row("user_lands", livingRoomId).Get("building_level").As<int>() >= levelOfCity;
    // The city is built when the first player comes.
    if (sites.empty() || !mayGoOut || !MarchesOf(neighbour).empty())
        return;
    const ValueDictionary& site = sites[turn * 7 % sites.size()];
    const bool isJob = site.At("object_type") == Value(SiteType::Job);
    const ValueDictionary march = SendOut(neighbour, site, isJob ? Intent::Gathering : Intent::Idle);
    if (!isJob)
        CallBack(neighbour, secondsInLobby, march);
}

const Feature feature([](Game& game) { game.AddRecurringEvent("neighbours_stroll", secondsBetween, Stroll); });

} // namespace
} // namespace LocalServer
