#include "localserver/cast/deeds.h"
#include "localserver/cast/outings.h"
#include "localserver/common/prerequisites.h"
#include "localserver/core/feature.h"
#include "localserver/realm/rallies.h"
#include "localserver/realm/shields.h"

#include <algorithm>

// This file makes the neighbours fight together with a player's crew, or against it. They help a player in their crew
// to defend the home, start rallies against rivals, and attack crewmates of the player. They also join the rallies of
// players.

namespace LocalServer {
namespace {

constexpr const char* fightEvent = "drama";
constexpr const char* nextFightKey = "dramas_seen";
constexpr int secondsBetweenFights = 300;
constexpr int secondsOfDefence = 240;
/// The id of Aspen, a neighbour who leads rallies against homes. The neighbours in her crew join her.
constexpr int aspenId = 900008;
/// The id of a rival's definition. Only a rally can fight this rival.
constexpr int rallyRivalId = 3;

/// Returns a neighbour in the player's crew who can send out a hero and has unlocked fights. Null if there is none.
std::optional<Player> FindCrewmateWithHeroAtHome(const Player& player) {
    for (const Player& mate : NeighboursInCrewOf(player)) {
        if (HasHeroToSend(mate) && IsUnfolded(mate, "SOLO_PVP_ENCOUNTER"))
            return mate;
    }
    return std::nullopt;
}

// Each of the next three functions makes neighbours fight together with the player's crew, or against it. It returns
// false if this isn't possible now.

bool HelpToDefend(const Player& player) {
    // Before this warning, neighbours don't start attacks on the player's home.
    const auto mate = WasWarnedOfAttacks(player) ? FindCrewmateWithHeroAtHome(player) : std::nullopt;
    if (!mate)
        return false;
    const DictionaryRef march = SendAnyHero(*mate, HomeOf(player), Intent::Defend);
    RecallLater(*mate, secondsOfDefence, march);
    return true;
}

/// Makes a neighbour in the player's crew start a rally against a rival, if the player may take part in rallies.
bool RallyOnRival(const Player& player) {
    const auto leader = MayRally(player) ? FindCrewmateWithHeroAtHome(player) : std::nullopt;
    if (!leader)
        return false;
    for (const DictionaryRef& site : SitesInWorldOf(player)) {
        if (site.At("object_type") != Value(SiteType::Rival) || DefinitionIdOf(site) != Value(rallyRivalId))
            continue;
        LeadRally(*leader, site, Intent::RallyPve);
        return true;
    }
    return false;
}

/// Makes Aspen lead a rally against a neighbour in the player's crew. This neighbour must have a hero at home, and no
/// shield.
bool RallyOnCrewmate(const Player& player) {
    const Player leader(player.state, aspenId);
    const auto target = FindCrewmateWithHeroAtHome(player);
    if (!target || !HasHeroToSend(leader) || IsShielded(player.state, HomeOf(*target)))
        return false;
    LeadRally(leader, HomeOf(*target), Intent::RallyPvp);
    return true;
}

/// The kinds of fights, in the order in which a player sees them.
constexpr bool (*fightStarters[])(const Player&) = {HelpToDefend, RallyOnRival, RallyOnCrewmate};

/// Starts the kind of fight whose turn it is, or else the next kind that is possible now. Does nothing if none is
/// possible.
void StartNextFight(const Player& player, size_t fightNumber) {
    for (size_t skipped = 0; skipped < std::size(fightStarters); ++skipped) {
        const auto startFight = fightStarters[(fightNumber + skipped) % std::size(fightStarters)];
        if (!startFight(player))
            continue;
        player[nextFightKey] = fightNumber + skipped + 1;
        return;
    }
}

/// Schedules an event for each active player who has unlocked fights. The event makes neighbours fight together with
/// the player's crew, or against it. If the event fails for one player, it still takes place for the others.
void ScheduleFights(State& state) {
    std::vector<Player> players = Player::Playing(state);
    if (state.isQuiet || players.empty())
        return;
    // There may not be enough free neighbours for all players. So this begins with a different player each time.
    std::ranges::rotate(players, players.begin() + state.NextNumber("dramas") % std::ssize(players));
    for (const Player& player : players) {
        if (!IsUnfolded(player, "SOLO_PVP_ENCOUNTER"))
            continue;
        // The number decides which kind of fight the event tries first, such as a rally. It increases even if no fight
        // can start now, so that the next event begins with another kind.
        Value& savedNumber = player[nextFightKey];
        const auto fightNumber = savedNumber.AsOr<size_t>(0);
        savedNumber = fightNumber + 1;
        player.Schedule(player.Now(), fightEvent, {{"number", fightNumber}});
    }
}

void JoinRallyOfPlayer(Call& call, const Player& player) {
    const ObjectKey key(marchType, call.answer.At("request_march_id").As<int64_t>());
    const DictionaryRef march = FindObject(call.state, marchesKind, key).value();
    if (IsRally(march))
        SendCrewmatesToRally(player, march);
}

const Feature feature([](Game& game) {
    game.AddRecurringEvent("dramas", secondsBetweenFights, ScheduleFights);
    game.AddEvent(fightEvent, [](const Player& player, const DictionaryRef& arguments) {
        StartNextFight(player, arguments.At("number").As<size_t>());
    });
    game.AddReaction("game/world/send_user_reusable_march", JoinRallyOfPlayer);
});

} // namespace
} // namespace LocalServer
