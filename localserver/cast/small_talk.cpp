#include "localserver/cast/small_talk.h"

#include "localserver/cast/deeds.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/groups/crews.h"
#include "localserver/realm/city.h"
#include "runtime/format.h"

namespace LocalServer {
namespace {

constexpr int secondsBetweenRemarks = 240;
constexpr int secondsToType = 5;

/// The occasion in `small_talk.json` whose remarks fit as an answer to any message.
constexpr const char* answerOccasion = "private";

// The paths of the calls that send a message to a chat.
constexpr const char* cityChat = "game/message/v2/send_global_message/";
constexpr const char* worldChat = "game/message/v2/send_cross_global_chat/";
constexpr const char* crewChat = "game/message/v2/send_group_chat/";
constexpr const char* privateChat = "game/private_message/send_private_message/";

/// Makes one of the speakers write the next remark that `small_talk.json` has for this occasion. The length of the
/// remark selects the speaker, so that a repeated remark usually comes from the same speaker as before.
void ScheduleRemark(const std::vector<Player>& speakers, const char* occasion, int seconds, const std::string& chatPath,
                    const DictionaryRef& recipientParameter = {}) {
    if (speakers.empty())
        return;
    const std::string remark = NextRemark(speakers.front().state, occasion);
    ScheduleDeed(speakers[remark.size() % speakers.size()], seconds, chatPath,
                 With(recipientParameter, {{"message", remark}}));
}

void ScheduleRemarks(State& state) {
    ScheduleRemark(AllNeighbours(state), "city", /*seconds=*/0, cityChat);
    ScheduleRemark(AllNeighbours(state), "world", secondsBetweenRemarks / 4, worldChat);
    for (const Player& player : OneActivePlayerPerCrew(state))
        ScheduleRemark(NeighboursInCrewOf(player), "crew", secondsBetweenRemarks / 2, crewChat,
                       {{"group_id", CrewIdOf(player)}});
}

/// Makes one of the listeners answer a player's message. Until this answer is sent, the player's further messages in
/// the same chat get no answer. `recipientParameter` names the recipient of the answer, such as {"to_user_id": 7}.
void ScheduleAnswer(const Call& call, const Player& player, const std::vector<Player>& listeners,
                    const DictionaryRef& recipientParameter = {}) {
    const std::string& chatPath = call.request.path;
    const std::string partnerId = chatPath == privateChat ? ToText(listeners.front().Id()) : "";
    Value& nextAnswerTime = player.Rows("next_answers")[chatPath + partnerId];
    if (nextAnswerTime.AsOrDefault<int64_t>() > player.Now())
        return;
    nextAnswerTime = player.Now() + secondsToType;
    ScheduleRemark(listeners, answerOccasion, secondsToType, chatPath, recipientParameter);
}

void AnswerPrivateMessage(Call& call, const Player& player) {
    const Player other(call.state, call.Int("to_user_id"));
    if (IsNeighbour(other))
        ScheduleAnswer(call, player, {other}, {{"to_user_id", player.Id()}});
}

void AnswerCrew(Call& call, const Player& player) {
    ScheduleAnswer(call, player, NeighboursInCrewOf(player), {{"group_id", CrewIdOf(player)}});
}

/// Makes a neighbour answer a message in the city's chat. Only neighbours in the player's own world can read it.
void AnswerCity(Call& call, const Player& player) {
    std::vector<Player> listeners = AllNeighbours(call.state);
    std::erase_if(listeners, [&](const Player& neighbour) { return WorldIdOf(neighbour) != WorldIdOf(player); });
    ScheduleAnswer(call, player, listeners);
}

const Feature feature([](Game& game) {
    game.AddRecurringEvent("small_talk", secondsBetweenRemarks, ScheduleRemarks);
    game.AddReaction(privateChat, AnswerPrivateMessage);
    game.AddReaction(crewChat, AnswerCrew);
    game.AddReaction(cityChat, AnswerCity);
});

} // namespace

std::string NextRemark(State& state, const std::string& occasion) {
    const ListRef remarks = World::Setting("small_talk").Get(occasion).AsList();
    return remarks[state.NextNumber(Format("remarks_{0}", occasion)) % remarks.Count()].AsText();
}

} // namespace LocalServer
