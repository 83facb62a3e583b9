#include "localserver/cast/deeds.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/groups/crews.h"
#include "runtime/format.h"
#include "runtime/random.h"

namespace LocalServer {
namespace {

constexpr int secondsBetweenRemarks = 240;
constexpr int secondsToType = 5;

/// Every remark has its turn before one comes again.
std::string Remark(State& state, const char* occasion) {
    const ValueList remarks = World::Setting("small_talk").Get(occasion).AsList();
    return remarks[static_cast<int>(state.NextId(Format("remarks_{0}", occasion)) % remarks.Count())].AsText();
}

Player SomeNeighbour(State& state) {
    const std::vector<std::string> ids = World::Setting("neighbours").AsDictionary().Keys();
    return {state, std::stoi(ids[Random::Shared().Range(0, static_cast<int>(ids.size()))])};
}

void MakeRemark(State& state) {
    const Player neighbour = SomeNeighbour(state);
    ScheduleDeed(neighbour, 0, "game/message/v2/send_global_message/", {{"message", Remark(state, "city")}});
    ScheduleDeed(neighbour, secondsBetweenRemarks / 4, "game/message/v2/send_cross_global_chat/",
                 {{"message", Remark(state, "world")}});
    if (const auto crewId = CrewIdOf(neighbour))
        ScheduleDeed(neighbour, secondsBetweenRemarks / 2, "game/message/v2/send_group_chat/",
                     {{"group_id", *crewId}, {"message", Remark(state, "crew")}});
}

void AnswerMessage(Call& call, const Player& player) {
    const Player other(call.state, call.Int("to_user_id"));
    if (IsNeighbour(other))
        ScheduleDeed(other, secondsToType, "game/private_message/send_private_message/",
                     {{"to_user_id", player.Id()}, {"message", Remark(call.state, "private")}});
}

const Feature feature([](Game& game) {
    game.AddRecurringEvent("small_talk", secondsBetweenRemarks, MakeRemark);
    game.AddReaction("game/private_message/send_private_message/", AnswerMessage);
});

} // namespace
} // namespace LocalServer
