#include "localserver/cast/deeds.h"
#include "localserver/cast/outings.h"
#include "localserver/common/prerequisites.h"
#include "localserver/core/feature.h"
#include "localserver/realm/rallies.h"
#include "localserver/realm/shields.h"
#include "localserver/research/requirements.h"

#include <algorithm>

// This file makes the neighbours fight together with a player's crew, or against it. They help a player in their crew
// to defend the home, start rallies against rivals, and attack crewmates of the player. They also join the rallies of
// players.

namespace LocalServer {
namespace {

constexpr const char* dramaEvent = "drama";
constexpr const char* seenKey = "dramas_seen";
constexpr int secondsBetween = 300;
constexpr int secondsOfHelp = 240;
/// The id of Aspen, a neighbour who leads rallies against homes. The neighbours in her crew join her.
constexpr int ringleader = 900008;
constexpr int rivalForCrews = 3;

/// Returns a neighbour in the player's crew who can send out a hero and has unlocked fights. Null if there is none.
std::optional<Player> FreeCrewmateOf(const Player& player) {
    for (const Player& mate : NeighboursInCrewOf(player)) {
        if (CanGoOut(mate) && IsUnfolded(mate, "SOLO_PVP_ENCOUNTER"))
            return mate;
    }
    return std::nullopt;
}

// Each of the next three functions makes neighbours fight together with the player's crew, or against it. It returns
// false if this isn't possible now.

bool HelpToDefend(const Player& player) {
    const auto mate = LevelOf(player, warningId) > 0 ? FreeCrewmateOf(player) : std::nullopt;
    if (mate)
        CallBack(*mate, secondsOfHelp, SendOut(*mate, HomeOf(player), Intent::Defend));
    return mate.has_value();
}

/// Makes a neighbour in the player's crew start a rally against a rival, if the player may take part in rallies.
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

/// The kinds of fights, in the order in which a player sees them.
constexpr bool (*dramas[])(const Player&) = {HelpToDefend, RallyOnRival, RallyOnCrewmate};

void MakeNextDrama(const Player& player, size_t number) {
    for (size_t skipped = 0; skipped < std::size(dramas); ++skipped) {
        if (!dramas[(number + skipped) % std::size(dramas)](player))
            continue;
        player[seenKey] = number + skipped + 1;
        return;
    }
}

/// Schedules an event for each active player who has unlocked fights. The event makes neighbours fight together with
/// the player's crew, or against it. If the event fails for one player, it still takes place for the others.
void MakeDramas(State& state) {
    std::vector<Player> players = Player::Playing(state);
    if (state.isQuiet || players.empty())
        return;
    // There may not be enough free neighbours for all players. So this begins with a different player each time.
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
