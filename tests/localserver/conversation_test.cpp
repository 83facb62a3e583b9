/*
 * Checks which conversations a player is offered and how their lines change with what the player
 * has done. Offers, requirements and actions are put directly into the state, and the results are
 * read from the saved list of conversations. An offer isn't fixed once made: later progress can
 * shorten the list or reword a line.
 */
#include "localserver/common/rewards.h"
#include "localserver/research/action_records.h"
#include "localserver/story/conversations.h"
#include "tests/localserver/game_fixture.h"

#include <gmock/gmock.h>

namespace LocalServer {
namespace {

using LocalServerConversations = LocalServerGame;

TEST_F(LocalServerConversations, EachIsHeardOnceByWhomItWasMeantFor) {
    const TestPlayer stranger = server.CreatePlayer();
    server.WithState([&](State& state) {
        // The second offer of the same conversation must not add an entry, so the list below has a
        // length of 1.
        OfferConversation({state, player.userId}, 1);
        OfferConversation({state, player.userId}, 1);
    });
    const auto complete = [&](const TestPlayer& caller) {
        return Post("conversation/complete_conversation/", {{"conversation_id", 1}}, caller);
    };
    EXPECT_TRUE(complete(stranger).AsDictionary().Contains("exception"));
    EXPECT_EQ(server.Saved("conversations").AsList().Count(), 1);
    EXPECT_EQ(complete(player).Get("conversations"), ListRef());
    EXPECT_TRUE(complete(player).AsDictionary().Contains("exception"));
}

TEST_F(LocalServerConversations, NobodyExplainsWhatThePlayerHasDone) {
    constexpr int crews = 914, rallies = 920, localGossip = 101, groupChat = 105;
    server.JoinCrew(1);
    // Offers the conversation about rallies afresh and returns its second line. The list is
    // emptied afterwards, because a repeated offer would otherwise leave the old one in place and
    // `offers[0]` might show outdated advice.
    const auto advice = [&] {
        server.WithState([&](State& state) { OfferConversation({state, player.userId}, rallies); });
        const ListRef offers = server.Saved("conversations").AsList();
        server.ChangePlayer(R"({"conversations": []})");
        return offers[0].Get("conversation").Get("stages").AsList()[1].Get("stage_message").AsText();
    };
    EXPECT_THAT(advice(), testing::HasSubstr("start with “Local Gossip”"));
    server.WithState([&](State& state) { Grant({state, player.userId}, {RewardType::Requirement, localGossip, 1}); });
    EXPECT_THAT(advice(), testing::HasSubstr("see what it needs"));
    server.WithState([&](State& state) {
        // The player is in a crew since the start of the test, so the conversation about crews has
        // no purpose and the offer returns false.
        EXPECT_FALSE(OfferConversation({state, player.userId}, crews)) << "as Hazel's invitation would be";
        Grant({state, player.userId}, {RewardType::Requirement, groupChat, 1});
    });
    EXPECT_THAT(advice(), testing::HasSubstr("start a rally now"));
}

TEST_F(LocalServerConversations, WhatIsDoneBeforeItIsHeardIsLeftOut) {
    constexpr int morningAfter = 1, research = 912, crews = 914;
    server.WithState([&](State& state) {
        OfferConversation({state, player.userId}, morningAfter);
        OfferConversation({state, player.userId}, research);
        OfferConversation({state, player.userId}, crews);
    });
    // Gives the number of lines of each waiting conversation, in the order of the offers. A
    // conversation that is dropped shortens the result: {4, 2, 2} becomes {4, 2} when the player
    // joins a crew.
    const auto countLines = [&] {
        std::vector<int> counts;
        for (const Value& offer : server.Saved("conversations").AsList())
            counts.push_back(offer.Get("conversation").Get("stages").AsList().Count());
        return counts;
    };
    EXPECT_THAT(countLines(), testing::ElementsAre(4, 2, 2));
    server.JoinCrew(1);
    EXPECT_THAT(countLines(), testing::ElementsAre(4, 2)) << "Hazel has no need to ask";
    server.WithState([&](State& state) { CountAction({state, player.userId}, "complete_research"); });
    EXPECT_THAT(countLines(), testing::ElementsAre(4));
    server.WithState([&](State& state) { CountAction({state, player.userId}, "collect_daily_reward"); });
    const ListRef lines = server.Saved("conversations").AsList()[0].Get("conversation").Get("stages").AsList();
    // The first conversation is still waiting, but its fourth line now begins with the next piece
    // of advice, as the daily reward has been collected.
    EXPECT_THAT(lines[3].Get("stage_message").AsText(), testing::StartsWith("First, tap “Bedrooms”"))
        << "nobody is sent to the calendar any more";
}

} // namespace
} // namespace LocalServer
