/*
 * Sends oversized, repeated or unprintable input to a local test server and checks what is
 * refused, what is shortened and what is shown to others. RefusalOf and ShownMessage reduce an
 * answer to the one value that a test compares. Other tests count how often something may be done,
 * how many sockets stay open, and how searches and rankings react to changed players. A limit is
 * mostly tested from both sides, with the last call that passes and the first that fails.
 */
#include "localserver/players/profiles.h"
#include "platform/network/network.h"
#include "runtime/console.h"
#include "runtime/files.h"
#include "tests/localserver/game_fixture.h"

#include <gmock/gmock.h>

#include <semaphore>

// Tests the limits of what a player can send, and what other players see of it.

namespace LocalServer {
namespace {

using testing::HasSubstr;
using testing::Not;

constexpr int hazel = 900'001, aspen = 900'002;

class LocalServerLimits : public LocalServerGame {
protected:
    // Returns an empty text if the call was accepted, so comparing with "" tells success from
    // refusal.
    std::string RefusalOf(std::string_view path, const DictionaryRef& parameters) {
        return Post(path, parameters).Get("exception").ToString();
    }

    // Returns the newest text as the server hands it out, or a null value if the message was
    // refused. The exception is looked at first, because a refusal has no list to read from.
    Value ShownMessage(const std::string& message) {
        const Value answer = Post("message/v2/send_global_message/", {{"message", message}});
        return answer.Get("exception").IsNull() ? answer.Get("global_messages").AsList()[0].Get("message") : Value();
    }
};

TEST_F(LocalServerLimits, NoTextIsWithoutEnd) {
    server.SetLivingRoom(3);
    server.ChangePlayer(R"({"bank_account": {"points": 1000}})");
    const std::string endless(950'000, 'x');
    // Hides the long text in a different place each time: a plain field, JSON inside a text, or
    // even the key of a dictionary. The refusal must be about the length, so a crew that couldn't
    // be paid for would fail the test, too.
    const std::pair<const char*, DictionaryRef> calls[] = {
        {"link/nuvo_create_account/",
         {{"username", endless}, {"password", "secret"}, {"consented_to_marketing", false}}},
        {"group/create_group/",
         {{"name", "Moles"},
          {"tag", "MOL"},
          {"description", ""},
          {"language", endless},
          {"auto_accept_join", true},
          {"allow_join", true},
          {"use_points", true}}},
        {"android/purchase_product/",
         {{"signature", "pretend"},
          {"signed_data", Json::Write(DictionaryRef{{"order_id", endless}, {"product_id", "gems_1"}})}}},
        {"clan_reward/open_user_clan_chest/", {{"instance_id", DictionaryRef{{endless, 1}}}}},
        {"feedback/debug_info/", {{"debug_info", endless}}},
    };
    for (const auto& [path, parameters] : calls)
        EXPECT_THAT(RefusalOf(path, parameters), HasSubstr("too long")) << path;
}

TEST_F(LocalServerLimits, AnIdCountsOnceAndNobodyAsksForMoreThanAClientShows) {
    const auto ask = [&](int copies, int others) {
        const ListRef ids;
        for (int i = 0; i < copies; ++i)
            ids.Add(hazel);
        for (int i = 0; i < others; ++i)
            ids.Add(i);
        return Post("user/get_other_users_packet/", {{"other_user_ids", ids}});
    };
    // 4000 copies of one id count as a single player. The limit applies to what is left without
    // duplicates, so the next call with 4000 different ids is refused.
    EXPECT_EQ(ask(4000, 0).Get("other_users").AsDictionary().Keys(), std::vector<std::string>{"900001"});
    EXPECT_THAT(ask(1, 4000).Get("exception").ToString(), HasSubstr("too many"));
}

TEST_F(LocalServerLimits, APasswordIsGuessedTenTimesAMinute) {
    const auto tryPassword = [&](const char* password) {
        return RefusalOf("link/nuvo_get_selections/", {{"username", "fox@example.org"}, {"password", password}});
    };
    Post("link/nuvo_create_account/",
         {{"username", "fox@example.org"}, {"password", "acorns"}, {"consented_to_marketing", false}});
    for (int i = 0; i < 10; ++i)
        EXPECT_THAT(tryPassword("guess"), HasSubstr("is wrong"));
    // After ten wrong guesses even the right password is refused, so the answer doesn't reveal
    // whether a guess was right. A minute later, a wrong and a right one are told apart again.
    EXPECT_THAT(tryPassword("acorns"), HasSubstr("too many"));
    Wait(60);
    EXPECT_THAT(tryPassword("guess"), HasSubstr("is wrong"));
    EXPECT_EQ(tryPassword("acorns"), "");
}

TEST_F(LocalServerLimits, OnlyTheLatestOfAPlayersManySocketsStayOpen) {
    WebSocketRequest request{.url = Url::TryParse(server.SocketUrl()).value()};
    request.headers.Add("Authorization", "MAC id=" + player.accessToken);
    request.tls.certificate = ReadFile(server.CertificateFile());
    request.pingInterval = TimeSpan::FromSeconds(60);
    // Shared with the callbacks, because sockets may still report their closing while the test is
    // ending and its variables go away.
    const auto closed = std::make_shared<std::counting_semaphore<>>(0);
    std::vector<std::unique_ptr<WebSocket>> sockets;
    // Opens all 40 sockets without waiting in between.
    for (int i = 0; i < 40; ++i)
        sockets.push_back(Network::Current().OpenWebSocket(
            request, {.onOpen = [] {}, .onClosed = [closed](int, const std::string&) { closed->release(); }}));
    // Waits for 40 - 32 = 8 sockets to be left. Each closing has 20 seconds of its own, and the
    // count is only looked at after the 32nd.
    for (int i = 0; i < 32; ++i)
        ASSERT_TRUE(closed->try_acquire_for(std::chrono::seconds(20)));
    EXPECT_EQ(server.CountSockets(), 8);
}

TEST_F(LocalServerLimits, NobodyGetsVideosWithoutEnd) {
    const auto request = [&](int type) {
        return RefusalOf("rewarded_video/request_ticket_for_target/",
                         {{"reward_type", type}, {"target_type", 1}, {"target_key", 1}, {"timestamp", 0}});
    };
    // An unknown type is refused without using up a ticket, as the 100 requests after it still
    // pass. The 101st valid one doesn't.
    EXPECT_NE(request(77), "");
    for (int i = 0; i < 100; ++i)
        EXPECT_EQ(request(1), "");
    EXPECT_NE(request(1), "");
}

TEST_F(LocalServerLimits, WhatCannotBeSeenReachesNobody) {
    // Pairs of what is sent and what others read. The 180 line breaks become one space, control
    // and direction characters vanish, and ten stacked accents are cut to four. The joiner and
    // variation selector of an emoji stay, and a message without anything visible is refused.
    const std::pair<std::string, Value> messages[] = {
        {"Good" + std::string(180, '\n') + "evening", "Good evening"},
        {"\u202Eevil\u200B \x1B[2Jred", "evil [2Jred"},
        {"e" + ReplaceAll("0000000000", "0", "\u0301"), "e\u0301\u0301\u0301\u0301"},
        {"Family: \U0001F469\u200D\U0001F467 \u2764\uFE0F", "Family: \U0001F469\u200D\U0001F467 \u2764\uFE0F"},
        {"\u200B\u3164\u200D", Value()},
    };
    for (const auto& [sent, read] : messages)
        EXPECT_EQ(ShownMessage(sent), read);

    // Names are stricter than messages: these characters are refused rather than removed,
    // including the joiner and the variation selector, as two names could otherwise look alike.
    for (const char* name : {"\u3164", "Ha\u200Bzel", "Hazel\uFE0F", "Ha\u200Dzel", "\u202EHazel"})
        EXPECT_NE(RefusalOf("user/consume_rename_token/", {{"item_id", 601}, {"new_name", name}}), "") << name;

    // The 16 pieces contain 32 line breaks, of which 9 are kept. A global message turns them into
    // a space instead.
    Post("message/set_status_message/", {{"message", ReplaceAll("0000000000000000", "0", "a\n\n")}});
    const std::string status = server.Saved("status_message.message").AsText();
    EXPECT_EQ(std::ranges::count(status, '\n'), 9) << "a few lines are fine there";
}

TEST_F(LocalServerLimits, AReportDoesNotSteerTheTerminal) {
    // Without a writer the report goes to stderr, where the test can capture it. The old writer is
    // put back before the checks, so later tests get it even if one fails.
    const Console::Writer writer = Console::SetWriter(nullptr);
    testing::internal::CaptureStderr();
    Post("feedback/debug_info/", {{"debug_info", "Help\x1B]0;owned\x07\u009B2J\r\nerror: all is lost"}});
    const std::string shown = testing::internal::GetCapturedStderr();
    Console::SetWriter(writer);
    EXPECT_THAT(shown, HasSubstr("Help"));
    // The second line is indented, so a player can't make it look like an error message of the
    // server itself.
    EXPECT_THAT(shown, HasSubstr("\n    error: all is lost\n"));
    for (const char* code : {"\x1B", "\x07", "\u009B", "\r"})
        EXPECT_THAT(shown, Not(HasSubstr(code)));
}

TEST_F(LocalServerLimits, LongerTextsOfAnEarlierSaveStillOpen) {
    // Written straight into the save, past the limits for new texts. Opening such a save must
    // neither fail nor cut them.
    const std::string name(300, 'n'), motto(9000, 'm');
    server.ChangePlayer(Json::Write(DictionaryRef{{"user", DictionaryRef{{"username", name}}},
                                                  {"status_message", DictionaryRef{{"message", motto}}}}));
    const Value packet = Post("auth/resume_connection/", {{"client_secret", server.ClientSecret()}});
    EXPECT_EQ(packet.Get("user").Get("username"), Value(name));
    EXPECT_EQ(Post("message/get_status_message/", {{"other_user_id", player.userId}}).Get("message"), Value(motto));
}

TEST_F(LocalServerLimits, SearchesAndRankingsFollowWhatHappensToPlayers) {
    const auto find = [&](const char* name) {
        return Post("user/search_by_name/", {{"username", name}}).Get("other_users").AsDictionary().Keys();
    };
    const auto rank = [&] {
        const Value answer = Post("user/get_other_user_packet/", {{"other_user_id", aspen}});
        return answer.Get("other_user").Get("user_leaderboard_info").Get("rank").AsOr(0);
    };
    EXPECT_TRUE(find("zebra").empty());
    // Aspen's rank before the player has any status to speak of. With 1000000 the player passes
    // Aspen, whose rank number grows by one.
    const int before = rank();
    server.ChangePlayer(R"({"user": {"username": "Zebra9"}, "resources": {"4": {"amount": 1000000}}})");
    const TestPlayer other = server.CreatePlayer();
    // Found by part of the name and regardless of case: "ZEBRA" leads to "Zebra9".
    EXPECT_EQ(Post("user/search_by_name/", {{"username", "ZEBRA"}}, other).Get("other_users").AsDictionary().Count(),
              1);
    EXPECT_EQ(rank(), before + 1);

    // The call below changes the player's name, but then fails. So nobody may find the player by this name.
    server.ChangePlayer(R"({"savings": 1})");
    server.Serve("fail", [&](Call& call) {
        call.Caller().Rows("user")["username"] = "Ghost";
        // Builds the profile while the row says "Ghost". Anything remembered from it has to go
        // along with the refused change.
        FullProfileOf(call.Caller());
        throw Refusal("No.");
    });
    server.Post("fail", {}, player.accessToken);
    EXPECT_TRUE(
        Post("user/search_by_name/", {{"username", "ghost"}}, other).Get("other_users").AsDictionary().IsEmpty());
}

} // namespace
} // namespace LocalServer
