#include "localserver/cast/deeds.h"
#include "localserver/core/feature.h"

namespace LocalServer {
namespace {

constexpr int secondsToNotice = 4;

void HelpWithTimer(Call& call, const Player& player) {
    if (const auto mates = NeighboursInCrewOf(player); !mates.empty())
        ScheduleDeed(
            mates.front(), secondsToNotice, "game/timer/send_timer_helps/",
            {{"recipient_id", player.Id()}, {"timer_type", call.Int("timer_type")}, {"slot", call.Int("scope_id")}});
}

const Feature feature([](Game& game) { game.AddReaction("game/timer/request_timer_helps/", HelpWithTimer); });

} // namespace
} // namespace LocalServer
