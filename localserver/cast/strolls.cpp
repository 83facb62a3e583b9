#include "localserver/cast/deeds.h"
#include "localserver/cast/outings.h"
#include "localserver/common/prerequisites.h"
#include "localserver/core/feature.h"

#include <algorithm>

// The neighbours send heroes to jobs and lobbies in the city.

namespace LocalServer {
namespace {

constexpr const char* outingEvent = "stroll";
constexpr int secondsBetweenOutings = 20;
constexpr int secondsInLobby = 60;
/// The number of an outing, times this step, selects its target in the list of suitable sites.
constexpr size_t stepBetweenSites = 7;
/// The number of an outing, divided by this, selects one of the neighbour's free heroes, so that players see different
/// heroes in the city.
constexpr size_t outingsPerHero = 5;

/// Whether the site is a lobby or an unoccupied job, of the simplest kind and not on an instanced floor.
bool IsOpenToNeighbours(const DictionaryRef& site) {
    const bool isJobOrLobby =
        site.At("object_type") == Value(SiteType::Job) || site.At("object_type") == Value(SiteType::Lobby);
    if (!isJobOrLobby)
        return false;
    const bool isSimplest = DefinitionIdOf(site) == Value(simplestDefinitionId);
    return isSimplest && !IsInstanced(site) && site.Get("owner_user_id").IsNull();
}

/// Returns the marches that are on their way to the site.
std::vector<DictionaryRef> MarchesTo(State& state, const ObjectKey& site) {
    std::vector<DictionaryRef> marches = AllObjects(state, marchesKind);
    std::erase_if(marches, [&](const DictionaryRef& march) {
        return IsStationed(march) || IsReturning(march) || DestinationOf(march) != site;
    });
    return marches;
}

/// Whether a player's march is on its way to the site. A neighbour must not go there then, because the player would
/// take them for an attacker.
bool IsPlayerComing(State& state, const DictionaryRef& site) {
    return std::ranges::any_of(MarchesTo(state, ObjectKey(site)),
                               [&](const DictionaryRef& march) { return !IsNeighbour(OwnerOf(state, march)); });
}

void MakeNeighboursGiveWay(Call& call, const Player& player) {
    const ObjectKey key(marchType, call.answer.At("request_march_id").As<int64_t>());
    const DictionaryRef playersMarch = FindObject(call.state, marchesKind, key).value();
    for (const DictionaryRef& march : MarchesTo(call.state, DestinationOf(playersMarch))) {
        const Player otherOwner = OwnerOf(call.state, march);
        // Only one hero can work at a job, but a lobby has room for heroes of several players.
        const bool isGoingToJob = IntentOf(march) == Intent::Gathering;
        if (otherOwner.Id() != player.Id() && IsNeighbour(otherOwner) && isGoingToJob)
            ScheduleDeed(otherOwner, /*seconds=*/0, "game/world/recall_user_march",
                         {{"march_type", marchType}, {"march_id", march.At("object_id")}});
    }
}

bool IsFreeForOuting(const Player& neighbour) {
    return IsUnfolded(neighbour, "REALM") && MarchesOf(neighbour).empty() && HasHeroToSend(neighbour);
}

/// Schedules an outing for the next neighbour who has time. It is a separate event, so that the other neighbours still
/// get their turns if this neighbour's call is refused.
void ScheduleNextOuting(State& state) {
    if (state.isQuiet || Player::Playing(state).empty())
        return;
    const int outingNumber = state.NextNumber("strolls");
    const std::vector<Player> neighbours = AllNeighbours(state);
    for (size_t skipped = 0; skipped < neighbours.size(); ++skipped) {
        const Player& neighbour = neighbours[(outingNumber + skipped) % neighbours.size()];
        if (IsFreeForOuting(neighbour))
            return neighbour.Schedule(state.Now(), outingEvent, {{"turn", outingNumber}});
    }
}

void GoOut(const Player& neighbour, const DictionaryRef& arguments) {
    std::vector<DictionaryRef> sites = SitesInWorldOf(neighbour);
    std::erase_if(sites, [&](const DictionaryRef& site) {
        return !IsOpenToNeighbours(site) || IsPlayerComing(neighbour.state, site);
    });
    const std::vector<int> heroes = HeroesToSend(neighbour);
    if (sites.empty() || heroes.empty())
        return;
    const auto outingNumber = arguments.At("turn").As<size_t>();
    // The list is mostly sorted by type. With a step between the sites, jobs and lobbies can alternate more often.
    const DictionaryRef& site = sites[outingNumber * stepBetweenSites % sites.size()];
    const int heroType = heroes[outingNumber / outingsPerHero % heroes.size()];
    const bool isJob = site.At("object_type") == Value(SiteType::Job);
    const DictionaryRef march = SendHero(neighbour, heroType, site, isJob ? Intent::Gathering : Intent::Idle);
    // A hero comes home from a job without being recalled.
    if (!isJob)
        RecallLater(neighbour, secondsInLobby, march);
}

const Feature feature([](Game& game) {
    game.AddRecurringEvent("neighbours_stroll", secondsBetweenOutings, ScheduleNextOuting);
    game.AddEvent(outingEvent, GoOut);
    game.AddReaction("game/world/send_user_reusable_march", MakeNeighboursGiveWay);
});

} // namespace
} // namespace LocalServer
