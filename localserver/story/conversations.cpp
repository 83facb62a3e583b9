#include "localserver/story/conversations.h"

#include "localserver/common/prerequisites.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "runtime/format.h"
#include "runtime/json.h"
#include "runtime/text.h"

#include <algorithm>

namespace LocalServer {
namespace {

auto FindOffer(const ValueList& offers, int conversationId) {
    return std::ranges::find_if(
        offers, [&](const Value& offer) { return offer.Get("conversation").Get("id") == Value(conversationId); });
}

/// Returns how the speaker moves and looks while saying this line, and afterwards. The result is JSON text.
std::string MoodOf(const Value& line) {
    constexpr int talking = 3;
    const auto act = [](const char* when, const Value& animation, const Value& expression) {
        return ValueDictionary{{"type", when},
                               {"command", ValueDictionary{{"animation", ValueDictionary{{"type", animation}}},
                                                           {"expression", ValueDictionary{{"type", expression}}}}}};
    };
    const Value expression = line.Get("expression").AsOr(0);
    return Json::Write(
        ValueList{act("Start", line.Get("animation").AsOr(talking), expression), act("Finish", 0, expression)});
}

/// Returns the lines that the player will hear in a conversation. The conversation and each of its lines can have
/// prerequisites that the player must meet.
ValueList LinesFor(const Player& player, const Value& conversation) {
    const auto isMeant = [&](const Value& words) { return AreMet(player, words.Get("prerequisites")); };
    const ValueList lines;
    if (isMeant(conversation))
        std::ranges::copy_if(conversation.Get("lines").AsOr<ValueList>(), std::back_inserter(lines.Items()), isMeant);
    return lines;
}

/// Returns a conversation in the form in which clients play it. The first speaker stands on the left, and all others on
/// the right.
ValueDictionary Write(const Value& conversation, const ValueList& lines, int id) {
    const ValueList stages;
    for (const Value& line : lines)
        stages.Add(ValueDictionary{{"conversation_stage", stages.Count() + 1},
                                   {"character_name", line.Get("speaker")},
                                   {"character_asset", Format("Heroes/{0}/Closeup", line.Get("speaker"))},
                                   {"on_right", line.Get("speaker") != lines[0].Get("speaker")},
                                   {"stage_message", line.Get("message")},
                                   {"audio_asset", "dialog." + ToLower(line.Get("speaker").AsText())},
                                   {"style", ValueDictionary{{"audio_disabled", true}, {"mood_data", MoodOf(line)}}}});
    return {{"id", id},
            {"conversation_name", conversation.Get("name")},
            {"sort_rank", 10},
            {"trigger_mode", "MANUAL"},
            {"trigger_category", "NONE"},
            {"stages", stages}};
}

void CompleteConversation(Call& call, const Player& player) {
    const ValueList offers = ListAt(player.Saved(), "conversations");
    const auto heard = FindOffer(offers, call.Int("conversation_id"));
    if (heard == offers.end())
        throw Refusal("You've already had this conversation.");
    offers.Items().erase(heard);
}

const Feature feature([](Game& game) {
    game.AddMember({.key = "conversations"});
    game.OnLogin([](Call& call) { ReviseConversations(call.Caller()); });
    game.AddCall("game/conversation/complete_conversation/", CompleteConversation);
});

} // namespace

bool OfferConversation(const Player& player, int conversationId) {
    const Value& conversation = World::Setting("conversations").Get(std::to_string(conversationId));
    const ValueList offers = ListAt(player.Saved(), "conversations"), lines = LinesFor(player, conversation);
    if (!lines.IsEmpty() && FindOffer(offers, conversationId) == offers.end())
        offers.Add(ValueDictionary{{"id", player.state.NextId("conversations")},
                                   {"conversation", Write(conversation, lines, conversationId)}});
    return !lines.IsEmpty();
}

void ReviseConversations(const Player& player) {
    std::vector<Value>& offers = ListAt(player.Saved(), "conversations").Items();
    std::erase_if(offers, [&](const Value& offer) {
        const int id = offer.Get("conversation").Get("id").As<int>();
        const Value& conversation = World::Setting("conversations").Get(std::to_string(id));
        const ValueList lines = LinesFor(player, conversation);
        offer.AsDictionary()["conversation"] = Write(conversation, lines, id);
        return lines.IsEmpty();
    });
}

bool HasSomethingToHear(const Player& player) {
    return !ListAt(player.Saved(), "conversations").IsEmpty();
}

} // namespace LocalServer
