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
constexpr const char* seenKey = "dramas_seen";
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

bool CanAttack(const Player& bully, const Player& target) {
    return CanGoOut(bully) && WorldIdOf(bully) == WorldIdOf(target) && !IsShielded(target.state, HomeOf(target));
}

// What can happen about a player. False when it cannot now.

bool HelpToDefend(const Player& player) {
    const auto mate = FreeCrewmateOf(player);
    if (mate)
        CallBack(*mate, secondsOfHelp, SendOut(*mate, HomeOf(player), Intent::Defend));
    return mate.has_value();
}

bool CauseDrama(const Player& player) {
    const Player bully(player.state, loner);
    if (!CanAttack(bully, player))
        return false;
    SendOut(bully, HomeOf(player), Intent::SoloPvp);
    return true;
}

bool RallyOnRival(const Player& player) {
    const auto leader = FreeCrewmateOf(player);
    for (const ValueDictionary& site : SitesAround(player)) {
        if (!leader || site.At("object_type") != Value(SiteType::Rival) || site.At("level") != Value(rivalForCrews))
            continue;
        GatherCrew(*leader, site, Intent::RallyPve);
        return true;
    }
    return false;
}

bool RallyOn(const Player& target) {
    const Player leader(target.state, ringleader);
    if (!CanAttack(leader, target))
        return false;
    GatherCrew(leader, HomeOf(target), Intent::RallyPvp);
    return true;
}

bool RallyOnCrewmate(const Player& player) {
    const auto mate = FreeCrewmateOf(player);
    return mate && RallyOn(*mate);
}

/// They take turns, from that level of the Living Room on.
struct Drama {
    int livingRoom;
    bool (*happen)(const Player&);
};
constexpr Drama dramas[] = {{3, HelpToDefend}, {3, RallyOnRival}, {4, CauseDrama}, {3, RallyOnCrewmate}, {4, RallyOn}};

void MakeNextDrama(const Player& player, size_t number) {
    for (size_t skipped = 0; skipped < std::size(dramas); ++skipped) {
        const Drama& drama = dramas[(number + skipped) % std::size(dramas)];
        if (LivingRoomOf(player) < drama.livingRoom || !drama.happen(player))
            continue;
        player[seenKey] = number + skipped + 1;
        return;
    }
}

/// Each is an event of its own, since a neighbour may be refused. Then the next one has its turn.
void MakeDramas(State& state) {
    if (state.isQuiet)
        return;
    for (const std::string& id : state.Ids("players")) {
        const Player player(state, std::stoi(id));
        if (!state.IsConnected(player.Id()) || !HasCompletedTutorial(player) ||
            LivingRoomOf(player) < dramas[0].livingRoom)
            continue;
        Value& seen = player[seenKey];
        const auto number = seen.AsOr<size_t>(0);
        seen = number + 1;
        player.Schedule(player.Now(), dramaEvent, {{"number", number}});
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
        MakeNextDrama(player, arguments.At("number").As<size_t>());
    });
    game.AddReaction("game/world/send_user_reusable_march", JoinPlayer);
});

} // namespace
} // namespace LocalServer
