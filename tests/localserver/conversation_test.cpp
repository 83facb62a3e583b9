#include "localserver/story/conversations.h"
#include "tests/localserver/game_fixture.h"

#include <gmock/gmock.h>

namespace LocalServer {
namespace {

using LocalServerConversations = LocalServerGame;

TEST_F(LocalServerConversations, EachIsHeardOnceByWhomItWasMeantFor) {
    const TestPlayer stranger = server.CreatePlayer();
    server.WithState([&](State& state) {
        OfferConversation({state, player.userId}, 1);
        OfferConversation({state, player.userId}, 1);
    });
    const auto complete = [&](const TestPlayer& caller) {
        return Post("conversation/complete_conversation/", {{"conversation_id", 1}}, caller);
    };
    EXPECT_TRUE(complete(stranger).AsDictionary().Contains("exception"));
    EXPECT_EQ(server.Saved("conversations").AsList().Count(), 1);
    EXPECT_EQ(complete(player).Get("conversations"), ValueList());
    EXPECT_TRUE(complete(player).AsDictionary().Contains("exception"));
}

} // namespace
} // namespace LocalServer
