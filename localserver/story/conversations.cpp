/*
 * Keeps a saved list of the conversations that wait for the player. `OfferConversation` adds an
 * entry, `UpdateConversations` rebuilds the entries at login, and `CompleteConversation` removes
 * one when the client reports it as played. Each entry holds a full copy in client form:
 * `LinesFor` picks the lines and `MakeConversation` turns them into stages. This copy doesn't
 * follow later changes of the prerequisites until the next update.
 */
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

// Compares the id of the conversation inside the offer. The offer's own "id" is a different
// number, taken from a counter. Without a match, the result is the end of the list, so callers
// must check for that before they use it.
auto FindWaiting(const ListRef& offers, int conversationId) {
    return std::ranges::find_if(
        offers, [&](const Value& offer) { return offer.Get("conversation").Get("id") == Value(conversationId); });
}

/// Returns how the speaker moves and looks while saying this line, and afterwards. The result is JSON text.
std::string MoodDataOf(const Value& line) {
    constexpr int idle = 0, talking = 3;
    const auto commandFor = [](const char* when, const Value& animation, const Value& expression) {
        return DictionaryRef{{"type", when},
                             {"command", DictionaryRef{{"animation", DictionaryRef{{"type", animation}}},
                                                       {"expression", DictionaryRef{{"type", expression}}}}}};
    };
    const Value expression = line.Get("expression").AsOr(0);
    // For example, a line with expression 5 and no animation starts with animation 3 and finishes
    // with animation 0, and keeps expression 5 in both.
    return Json::Write(ListRef{commandFor("Start", line.Get("animation").AsOr(talking), expression),
                               commandFor("Finish", idle, expression)});
}

/// Returns the lines that the player will hear in a conversation. The conversation and each of its lines can have
/// prerequisites that the player must meet.
ListRef LinesFor(const Player& player, const Value& conversation) {
    const auto meetsPrerequisites = [&](const Value& conversationOrLine) {
        return AreMet(player, conversationOrLine.Get("prerequisites"));
    };
    // Stays empty if the conversation's own prerequisites aren't met, whatever its lines require.
    const ListRef lines;
    if (meetsPrerequisites(conversation))
        std::ranges::copy_if(conversation.Get("lines").AsOrDefault<ListRef>(), std::back_inserter(lines.Items()),
                             meetsPrerequisites);
    return lines;
}

/// Returns a conversation in the form in which clients play it. The first speaker stands on the left, and all others on
/// the right. In spite of its name, "audio_disabled" lets clients play the speaker's voice.
DictionaryRef MakeConversation(const Value& conversation, const ListRef& lines, int id) {
    // Stages are numbered after filtering, so there are no gaps: if the second of three lines was
    // left out, the others become stages 1 and 2. `lines[0]` is only read inside the loop, so an
    // empty list is fine and gives no stages.
    const ListRef stages;
    for (const Value& line : lines)
        stages.Add(DictionaryRef{{"conversation_stage", stages.Count() + 1},
                                 {"character_name", line.Get("speaker")},
                                 {"character_asset", Format("Heroes/{0}/Closeup", line.Get("speaker"))},
                                 {"on_right", line.Get("speaker") != lines[0].Get("speaker")},
                                 {"stage_message", line.Get("message")},
                                 {"audio_asset", "dialog." + ToLower(line.Get("speaker").AsText())},
                                 {"style", DictionaryRef{{"audio_disabled", true}, {"mood_data", MoodDataOf(line)}}}});
    return {{"id", id},
            {"conversation_name", conversation.Get("name")},
            {"sort_rank", 10},
            {"trigger_mode", "MANUAL"},
            {"trigger_category", "NONE"},
            {"stages", stages}};
}

void CompleteConversation(Call& call, const Player& player) {
    const ListRef waiting = ListAt(player.Saved(), "conversations");
    const auto completed = FindWaiting(waiting, call.Int("conversation_id"));
    if (completed == waiting.end())
        throw Refusal("You've already had this conversation.");
    waiting.Items().erase(completed);
}

const Feature feature([](Game& game) {
    game.AddMember({.key = "conversations"});
    game.OnLogin([](Call& call) { UpdateConversations(call.Caller()); });
    game.AddCall("game/conversation/complete_conversation/", CompleteConversation);
});

} // namespace

// Also returns true if the conversation is already waiting. `Introduce` relies on this, because it
// takes false to mean that no conversation will introduce the novelty.
bool OfferConversation(const Player& player, int conversationId) {
    const Value& conversation = World::Setting("conversations").Get(std::to_string(conversationId));
    const ListRef waiting = ListAt(player.Saved(), "conversations");
    const ListRef lines = LinesFor(player, conversation);
    if (lines.IsEmpty())
        return false;
    const bool isAlreadyWaiting = FindWaiting(waiting, conversationId) != waiting.end();
    if (!isAlreadyWaiting)
        waiting.Add(DictionaryRef{{"id", player.state.NextNumber("conversations")},
                                  {"conversation", MakeConversation(conversation, lines, conversationId)}});
    return true;
}

void UpdateConversations(const Player& player) {
    std::vector<Value>& waiting = ListAt(player.Saved(), "conversations").Items();
    // Clients call the lines of a conversation its stages.
    for (const Value& offer : waiting) {
        // The id must be read first, because the assignment below replaces the dictionary that
        // contains it.
        const int id = offer.Get("conversation").Get("id").As<int>();
        const Value& conversation = World::Setting("conversations").Get(std::to_string(id));
        offer.AsDictionary()["conversation"] = MakeConversation(conversation, LinesFor(player, conversation), id);
    }
    // Removal waits until the loop is over, since erasing inside it would invalidate its
    // iterators.
    std::erase_if(waiting,
                  [](const Value& offer) { return offer.Get("conversation").Get("stages").AsList().IsEmpty(); });
}

// While this is true, `IntroduceNext` introduces no novelty, so a single offer left in the list
// holds back all later ones.
bool HasWaitingConversation(const Player& player) {
    return !ListAt(player.Saved(), "conversations").IsEmpty();
}

} // namespace LocalServer
