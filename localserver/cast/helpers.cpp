#include "localserver/cast/deeds.h"
#include "localserver/core/feature.h"
#include "localserver/timers/timer.h"

// The neighbours help the members of their crews with timers, and ask them for help.

namespace LocalServer {
namespace {

constexpr int secondsToNotice = 4;
constexpr int secondsBetweenRequests = 180;
constexpr int secondsOfUpgrade = 300;
/// The lands of the Study and the Conservatory. No neighbour has one of these rooms at its highest level.
constexpr int landsToUpgrade[] = {3, 4};

void HelpWithTimer(Call& call, const Player& player) {
    if (const auto mates = NeighboursInCrewOf(player); !mates.empty())
        ScheduleDeed(
            mates.front(), secondsToNotice, "game/timer/send_timer_helps/",
            {{"recipient_id", player.Id()}, {"timer_type", call.Int("timer_type")}, {"slot", call.Int("scope_id")}});
}

/// Makes a neighbour in each active player's crew begin to upgrade a room, and ask for help with this. The neighbours
/// take turns. They never complete the upgrade, so that their homes stay as `data/server/neighbours.json` describes
/// them. The next upgrade of the same room replaces it.
void AskCrewsForHelp(State& state) {
    if (state.isQuiet)
        return;
    const size_t turn = state.NextNumber("help_requests");
    for (const Player& player : OneActivePlayerPerCrew(state)) {
        const std::vector<Player> mates = NeighboursInCrewOf(player);
        if (mates.empty())
            continue;
        const Player& mate = mates[turn % mates.size()];
        const int landId = landsToUpgrade[turn / mates.size() % std::size(landsToUpgrade)];
        const Value& land = mate.Row("user_lands", landId);
        Timer::Start(mate, TimerType::Construction,
                     {{"land_id", landId},
                      {"level_regen_unit_id", land.Get("building_id")},
                      {"level", land.Get("building_level").As<int>() + 1}},
                     secondsOfUpgrade);
        Timer(mate, TimerType::Construction, landId).RequestHelp();
    }
}

const Feature feature([](Game& game) {
    game.AddReaction("game/timer/request_timer_helps/", HelpWithTimer);
    game.AddRecurringEvent("help_requests", secondsBetweenRequests, AskCrewsForHelp);
});

} // namespace
} // namespace LocalServer
