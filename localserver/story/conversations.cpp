#include "localserver/story/conversations.h"

#include "localserver/core/feature.h"
#include "localserver/core/world.h"

#include <algorithm>

namespace LocalServer {
namespace {

auto FindOffer(const ValueList& offers, int conversationId) {
    return std::ranges::find_if(
        offers, [&](const Value& offer) { return offer.Get("conversation").Get("id") == Value(conversationId); });
}

void CompleteConversation(Call& call, const Player& player) {
    const ValueList offers = ListAt(player.Saved(), "conversations");
    const auto heard = FindOffer(offers, call.Int("conversation_id"));
    if (heard == offers.end())
        throw Refusal("Nobody is waiting to tell you that.");
    offers.Items().erase(heard);
}

const Feature feature([](Game& game) {
    game.AddMember({.key = "conversations"});
    game.AddCall("game/conversation/complete_conversation/", CompleteConversation);
});

} // namespace

void OfferConversation(const Player& player, int conversationId) {
    const ValueList offers = ListAt(player.Saved(), "conversations");
    if (FindOffer(offers, conversationId) != offers.end())
        return;
    const Value& conversation = World::Setting("conversations").Get(std::to_string(conversationId));
    offers.Add(ValueDictionary{{"id", player.state.NextId("conversations")}, {"conversation", conversation}});
}

} // namespace LocalServer
