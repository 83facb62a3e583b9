#include "localserver/cast/deeds.h"
#include "localserver/cast/outings.h"
#include "localserver/core/feature.h"
#include "localserver/groups/crews.h"
#include "localserver/realm/rallies.h"
#include "localserver/realm/shields.h"
#include "localserver/story/tutorial.h"

// The neighbours stand by their crews, and one or two of them are not that nice.

namespace LocalServer {
namespace {

constexpr const char* dramaEvent = "drama";
constexpr int secondsBetween = 150;
constexpr int secondsOfHelp = 240;
constexpr int secondsOfGathering = 120;
constexpr int livingRoomId = 1;
/// Bramble keeps to himself, and Aspen has a crew to bring along.
constexpr int loner = 900011, ringleader = 900008;
constexpr int rivalForCrews = 3;

int LivingRoomOf(const Player& player) {
    return player.Row("user_lands", livingRoomId).Get("building_level").AsOr(0);
}

/// A neighbour of the player's crew who can go out, and whom fights are open to.
std::optional<Player> FreeCrewmateOf(const Player& player) {
    constexpr int levelOfFights = 3;
    for (const Player& mate : CrewmatesOf(player)) {
        if (IsNeighbour(mate) && CanGoOut(mate) && LivingRoomOf(mate) >= levelOfFights)
            return mate;
    }
    return std::nullopt;
}

void GatherCrew(const Player& leader, const ValueDictionary& site, Intent intent) {
    FollowLeader(leader, SendOut(leader, site, intent, {{"rally_duration", secondsOfGathering}}));
}

void HelpToDefend(const Player& player) {
    if (const auto mate = FreeCrewmateOf(player))
        CallBack(*mate, secondsOfHelp, SendOut(*mate, HomeOf(player), Intent::Defend));
}

void CauseDrama(const Player& player) {
    const Player bully(player.state, loner);
    if (CanGoOut(bully) && !IsShielded(player.state, HomeOf(player)))
        SendOut(bully, HomeOf(player), Intent::SoloPvp);
}

void RallyOnRival(const Player& player) {
    const auto leader = FreeCrewmateOf(player);
    for (const ValueDictionary& site : AllObjects(player.state, sitesKind)) {
        if (leader && site.At("object_type") == Value(SiteType::Rival) && site.At("level") == Value(rivalForCrews))
            return GatherCrew(*leader, site, Intent::RallyPve);
    }
}

void RallyOn(const Player& target) {
    const Player leader(target.state, ringleader);
    if (CanGoOut(leader) && !IsShielded(target.state, HomeOf(target)))
        GatherCrew(leader, HomeOf(target), Intent::RallyPvp);
}

void RallyOnCrewmate(const Player& player) {
    if (const auto mate = FreeCrewmateOf(player))
        RallyOn(*mate);
}

/// What happens about a player whose Living Room has that level, one after the other and then again.
struct Drama {
    int livingRoom;
    void (*happen)(const Player&);
};
constexpr Drama dramas[] = {{3, HelpToDefend}, {3, RallyOnRival}, {4, CauseDrama}, {3, RallyOnCrewmate}, {4, RallyOn}};

/// Each is an event of its own, since the neighbours may be refused.
void MakeDramas(State& state) {
    if (state.isQuiet)
        return;
    for (const std::string& id : state.Ids("players")) {
        const Player player(state, std::stoi(id));
        if (!state.IsConnected(player.Id()) || !HasCompletedTutorial(player) ||
            LivingRoomOf(player) < dramas[0].livingRoom)
            continue;
        Value& seen = player["dramas_seen"];
        const auto number = seen.AsOr<size_t>(0);
        seen = number + 1;
        player.Schedule(player.Now(), dramaEvent, {{"number", number % std::size(dramas)}});
    }
}

void JoinPlayer(Call& call, const Player& player) {
    const ObjectKey key(marchType, call.answer.At("request_march_id").As<int64_t>());
    const ValueDictionary march = FindObject(call.state, marchesKind, key).value();
    if (IsRally(march))
        FollowLeader(player, march);
}

const Feature feature([](Game& game) {
    game.AddRecurringEvent("dramas", secondsBetween, MakeDramas);
    game.AddEvent(dramaEvent, [](const Player& player, const ValueDictionary& arguments) {
        const Drama& drama = dramas[arguments.At("number").As<size_t>()];
        if (LivingRoomOf(player) >= drama.livingRoom)
            drama.happen(player);
    });
    game.AddReaction("game/world/send_user_reusable_march", JoinPlayer);
});

} // namespace
} // namespace LocalServer
