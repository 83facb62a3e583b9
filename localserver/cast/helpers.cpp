#include "localserver/cast/deeds.h"
#include "localserver/core/feature.h"
#include "localserver/groups/crews.h"

namespace LocalServer {
namespace {

constexpr int secondsToNotice = 4;

/// The first neighbour in the crew lends a hand.
void AnswerRequest(Call& call, const Player& player) {
    for (const Player& mate : CrewmatesOf(player)) {
        if (IsNeighbour(mate))
            return ScheduleDeed(mate, secondsToNotice, "game/timer/send_timer_helps/",
                                {{"recipient_id", player.Id()},
                                 {"timer_type", call.Int("timer_type")},
                                 {"slot", call.Int("scope_id")}});
    }
}

const Feature feature([](Game& game) { game.AddReaction("game/timer/request_timer_helps/", AnswerRequest); });

} // namespace
} // namespace LocalServer
