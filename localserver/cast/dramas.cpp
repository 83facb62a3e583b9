#include "localserver/cast/deeds.h"
#include "localserver/cast/outings.h"
#include "localserver/common/prerequisites.h"
#include "localserver/core/feature.h"
#include "localserver/realm/rallies.h"
#include "localserver/realm/shields.h"
#include "localserver/research/requirements.h"

#include <algorithm>

// The neighbours stand by their crews, and have quarrels of their own.

namespace LocalServer {
namespace {

constexpr const char* dramaEvent = "drama";
constexpr const char* seenKey = "dramas_seen";
constexpr int secondsBetween = 300;
constexpr int secondsOfHelp = 240;
/// Aspen has a crew to bring along.
constexpr int ringleader = 900008;
constexpr int rivalForCrews = 3;

/// A neighbour of the player's crew who can go out, and whom fights are open to.
std::optional<Player> FreeCrewmateOf(const Player& player) {
    for (const Player& mate : NeighboursInCrewOf(player)) {
        if (CanGoOut(mate) && IsUnfolded(mate, "SOLO_PVP_ENCOUNTER"))
            return mate;
    }
    return std::nullopt;
}

// What can happen around a player. False when it cannot now.

bool HelpToDefend(const Player& player) {
    const auto mate = LevelOf(player, warningId) > 0 ? FreeCrewmateOf(player) : std::nullopt;
    if (mate)
        CallBack(*mate, secondsOfHelp, SendOut(*mate, HomeOf(player), Intent::Defend));
    return mate.has_value();
}

/// For players who can join.
bool RallyOnRival(const Player& player) {
    const auto leader = MayRally(player) ? FreeCrewmateOf(player) : std::nullopt;
    for (const ValueDictionary& site : SitesAround(player)) {
        if (!leader || site.At("object_type") != Value(SiteType::Rival) || site.At("level") != Value(rivalForCrews))
            continue;
        GatherCrew(*leader, site, Intent::RallyPve);
        return true;
    }
    return false;
}

bool RallyOnCrewmate(const Player& player) {
    const Player leader(player.state, ringleader);
    const auto mate = FreeCrewmateOf(player);
    if (!mate || !CanGoOut(leader) || IsShielded(player.state, HomeOf(*mate)))
        return false;
    GatherCrew(leader, HomeOf(*mate), Intent::RallyPvp);
    return true;
}

/// They take turns.
constexpr bool (*dramas[])(const Player&) = {HelpToDefend, RallyOnRival, RallyOnCrewmate};

void MakeNextDrama(const Player& player, size_t number) {
    for (size_t skipped = 0; skipped < std::size(dramas); ++skipped) {
        if (!dramas[(number + skipped) % std::size(dramas)](player))
            continue;
        player[seenKey] = number + skipped + 1;
        return;
    }
}

/// Each is an event of its own, since a neighbour may be refused. Then the next one has its turn.
void MakeDramas(State& state) {
    std::vector<Player> players = Player::Playing(state);
    if (state.isQuiet || players.empty())
        return;
    // The first has the choice of the neighbours who are free.
    std::ranges::rotate(players, players.begin() + state.NextId("dramas") % std::ssize(players));
    for (const Player& player : players) {
        if (!IsUnfolded(player, "SOLO_PVP_ENCOUNTER"))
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
