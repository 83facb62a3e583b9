#include "localserver/cast/deeds.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/groups/crews.h"
#include "runtime/format.h"

namespace LocalServer {
namespace {

constexpr int secondsBetweenRemarks = 240;
constexpr int secondsToType = 5;

struct Remark {
    size_t number;
    std::string text;

    /// Always the same of them, so that nobody repeats what somebody else has said.
    template <class Speakers>
    const auto& SpeakerAmong(const Speakers& all) const {
        return all[number % all.size()];
    }
};

/// Every remark has its turn before one comes again.
Remark NextRemark(State& state, const char* occasion) {
    const ValueList remarks = World::Setting("small_talk").Get(occasion).AsList();
    const int number = state.NextId(Format("remarks_{0}", occasion)) % remarks.Count();
    return {static_cast<size_t>(number), remarks[number].AsText()};
}

void TalkToAll(State& state, const char* occasion, int seconds, const std::string& path) {
    const std::vector<std::string> ids = World::Setting("neighbours").AsDictionary().Keys();
    const Remark remark = NextRemark(state, occasion);
    ScheduleDeed({state, std::stoi(remark.SpeakerAmong(ids))}, seconds, path, {{"message", remark.text}});
}

void TalkToCrewOf(const Player& player) {
    std::vector<Player> mates = CrewmatesOf(player);
    std::erase_if(mates, std::not_fn(IsNeighbour));
    if (mates.empty())
        return;
    const Remark remark = NextRemark(player.state, "crew");
    ScheduleDeed(remark.SpeakerAmong(mates), secondsBetweenRemarks / 2, "game/message/v2/send_group_chat/",
                 {{"group_id", CrewIdOf(player)}, {"message", remark.text}});
}

void MakeRemarks(State& state) {
    TalkToAll(state, "city", 0, "game/message/v2/send_global_message/");
    TalkToAll(state, "world", secondsBetweenRemarks / 4, "game/message/v2/send_cross_global_chat/");
    for (const std::string& id : state.Ids("players")) {
        if (state.IsConnected(std::stoi(id)))
            TalkToCrewOf({state, std::stoi(id)});
    }
}

void AnswerMessage(Call& call, const Player& player) {
    const Player other(call.state, call.Int("to_user_id"));
    if (IsNeighbour(other))
        ScheduleDeed(other, secondsToType, "game/private_message/send_private_message/",
                     {{"to_user_id", player.Id()}, {"message", NextRemark(call.state, "private").text}});
}

/// Nobody says hello in vain.
void AnswerCrew(Call& call, const Player& player) {
    if (const auto mate = NeighbourInCrewOf(player))
        ScheduleDeed(*mate, secondsToType, "game/message/v2/send_group_chat/",
                     {{"group_id", CrewIdOf(player)}, {"message", NextRemark(call.state, "private").text}});
}

void AnswerCity(Call& call, const Player&) {
    TalkToAll(call.state, "private", secondsToType, "game/message/v2/send_global_message/");
}

const Feature feature([](Game& game) {
    game.AddRecurringEvent("small_talk", secondsBetweenRemarks, MakeRemarks);
    game.AddReaction("game/private_message/send_private_message/", AnswerMessage);
    game.AddReaction("game/message/v2/send_group_chat/", AnswerCrew);
    game.AddReaction("game/message/v2/send_global_message/", AnswerCity);
});

} // namespace
} // namespace LocalServer
