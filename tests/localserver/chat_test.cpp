/*
 * Sends chat, friendship and mail requests to a test server and checks both the answers and what
 * other people get to see. `Post` acts for the player and returns the answer, in which a refusal
 * appears as an exception field, while `server.Perform` acts for anybody by id and throws a
 * `Refusal` instead. The helpers in the fixture only add the paths and parameters that these calls
 * share. Many checks rest on message ids: they grow by one within a channel or conversation, and a
 * poll returns just what is newer than the id it names.
 */
#include "localserver/chat/mail.h"
#include "localserver/realm/city.h"
#include "runtime/format.h"
#include "tests/localserver/game_fixture.h"

#include <gmock/gmock.h>

namespace LocalServer {
namespace {

using testing::HasSubstr;

constexpr int hazel = 900'001, willow = 900'002, basil = 900'005;

class LocalServerChat : public LocalServerGame {
protected:
    // Each number is the last id the client already has, so 0 asks for everything that is kept.
    // The messages to the whole world are always asked for from 0.
    Value PollChat(int city = 0, int crew = 0, int announcement = 0) {
        return Post("poll/chat/", {{"global_messages_last_id", city},
                                   {"cross_global_messages_last_id", 0},
                                   {"group_chat_last_id", crew},
                                   {"group_comment_last_modify_time", 0},
                                   {"group_announcements_last_ids", Format(R"({{"1": 0, "6": {0}}})", announcement)},
                                   {"global_announcement_last_id", 0}});
    }
    void Say(int userId, const char* path, DictionaryRef parameters) {
        server.Perform(userId, std::string("game/message/v2/") + path, parameters);
    }
    Value Write(int to, const std::string& message) {
        return Post("private_message/send_private_message/", {{"to_user_id", to}, {"message", message}});
    }
    Value Relate(const char* call, const DictionaryRef& parameters) {
        return Post(std::string("relationship/") + call, parameters);
    }
};

TEST_F(LocalServerChat, ChannelsKeepTheirNewestMessages) {
    const Value answer = Post("message/v2/send_global_message/", {{"message", "Hello <b>town</b>"}});
    // Markup comes back exactly as it was written and isn't removed or escaped.
    EXPECT_EQ(answer.Get("global_messages").AsList()[0].Get("message"), "Hello <b>town</b>");
    for (int i = 0; i < 101; ++i)
        Say(hazel, "send_global_message/", {{"message", "Hi"}});
    // With the player's own message 102 have been sent, and the oldest two are gone. The ids don't
    // start again because of that: the newest is 102, so asking for what comes after 101 gives
    // exactly one.
    EXPECT_EQ(PollChat().Get("global_messages").AsList().Count(), 100);
    const ListRef newest = PollChat(101).Get("global_messages").AsList();
    ASSERT_EQ(newest.Count(), 1);
    EXPECT_EQ(newest[0].Get("id"), 102);
    EXPECT_EQ(newest[0].Get("username"), "[OWL] Hazel");
    EXPECT_EQ(newest[0].Get("user_world_id"), 1);
    EXPECT_EQ(PollChat().Get("cross_global_messages").AsList().Count(), 0);
}

TEST_F(LocalServerChat, ACityTalksAmongItselfAndTheWorldWithEverybody) {
    const TestPlayer other = server.CreatePlayer();
    // New players live in the first city, so one of the two has to move before the cities can be
    // told apart. The plot is simply the first free one.
    server.WithState([&](State& state) { MoveHome({state, other.userId}, 2, FreePlots(state, 2).front()); });
    for (const char* path : {"message/v2/send_global_message/", "message/v2/send_cross_global_chat/"})
        Post(path, {{"message", "Hello from the second city"}}, other);
    // The same text goes out once on each channel. The player in the first city must get only the
    // one meant for the whole world.
    EXPECT_EQ(PollChat().Get("global_messages").AsList().Count(), 0);
    EXPECT_EQ(PollChat().Get("cross_global_messages").AsList().Count(), 1);
}

TEST_F(LocalServerChat, RefusesWhatIsNoMessage) {
    // In turn: nothing, only white space, too long by its 201 characters, a command with a slash,
    // and a link that a client would act on. Each is refused in the city's chat and in private.
    for (const std::string& message : {std::string(), std::string(" \n"), std::string(201, 'x'), std::string("/reset"),
                                       std::string("view://RaidAnnouncement#{}")}) {
        EXPECT_NE(Post("message/v2/send_global_message/", {{"message", message}}).Get("exception"), Value()) << message;
        EXPECT_NE(Write(hazel, message).Get("exception"), Value()) << message;
    }
    EXPECT_EQ(PollChat().Get("global_messages").AsList().Count(), 0);
}

TEST_F(LocalServerChat, ACrewTalksAmongItselfAndHearsWhoComesAndGoes) {
    server.SetLivingRoom(2);
    Say(hazel, "send_group_chat/", {{"group_id", 1}, {"message", "Who is around?"}});
    const DictionaryRef intrusion{{"group_id", 1}, {"message", "Me"}};
    EXPECT_THAT(Post("message/v2/send_group_chat/", intrusion).ToString(), HasSubstr("aren't in this Crew"));
    // For somebody outside the crew the chat is missing altogether. A member who has read
    // everything gets an empty list instead, as the check after joining shows.
    EXPECT_TRUE(PollChat().Get("group_chat").IsNull());

    Post("group/request_join/", {{"group_id", 1}});
    // Hazel wrote this before the player joined, so a new member also sees what was said earlier.
    EXPECT_EQ(PollChat().Get("group_chat").AsList().Count(), 1);
    EXPECT_EQ(PollChat(0, 1).Get("group_chat").AsList().Count(), 0);
    server.Perform(willow, "game/group/leave_group/", {{"group_id", 1}});
    // The crew's first four announcements are about its beginning, and the fifth is about the player, who has joined
    // it. So this asks only for later ones.
    const ListRef announcements = PollChat(0, 0, 5).Get("group_chat_announcements").AsList();
    ASSERT_EQ(announcements.Count(), 1);
    // The text of an announcement is JSON, so the name is looked for as a field in it.
    EXPECT_THAT(announcements[0].Get("message").AsText(), HasSubstr(R"("username":"Willow")"));
    server.Perform(hazel, "game/group/drop_member/", {{"group_id", 1}, {"member_id", 1}});
    EXPECT_TRUE(PollChat().Get("group_chat").IsNull());
}

TEST_F(LocalServerChat, PrivateMessagesCountAsUnreadUntilTheyAreFetched) {
    const DictionaryRef greeting{{"to_user_id", 1}, {"message", "Hello!"}};
    for (const int sender : {hazel, basil, hazel})
        server.Perform(sender, "game/private_message/send_private_message/", greeting);
    const Value inbox = Post("private_message/get_inbox/", {});
    EXPECT_EQ(inbox.Get("private_message_previews").AsList().Count(), 2);
    // Two messages from Hazel and one from Basil make two conversations but three unread messages.
    EXPECT_EQ(inbox.Get("private_message_unread_count"), 3);

    // Only the message after id 1 is sent, but fetching marks the whole conversation as read: the
    // count falls from 3 to 1, which is Basil's.
    const Value fetched = Post("private_message/get_messages/", {{"to_user_id", hazel}, {"last_id", 1}});
    EXPECT_EQ(fetched.Get("private_messages").Get("messages").AsList().Count(), 1);
    EXPECT_EQ(fetched.Get("other_user").Get("user").Get("username"), "Hazel");
    EXPECT_EQ(fetched.Get("private_message_unread_count"), 1);
    // Ids are counted for each conversation. Hazel's messages have 1 and 2, so the answer gets 3.
    // Counted across all conversations it would be 4.
    EXPECT_EQ(Write(hazel, "Hi!").Get("private_messages").Get("messages").AsList()[0].Get("id"), 3);
}

TEST_F(LocalServerChat, AConversationThatHasNotBegunCanBeOpenedAgainAndAgain) {
    for (int i = 0; i < 2; ++i) {
        const Value opened = Post("private_message/get_messages/", {{"to_user_id", hazel}});
        EXPECT_EQ(opened.Get("private_messages").Get("messages").AsList().Count(), 0) << opened.ToString();
    }
}

TEST_F(LocalServerChat, AConversationEndsForBothWithTheFriendship) {
    const auto inboxOf = [&](const TestPlayer& who) { return Post("private_message/get_inbox/", {}, who); };
    const TestPlayer other = server.CreatePlayer();
    // Both sides have to add each other, as one alone is only a request.
    const auto befriend = [&] {
        Relate("add_relationship/", {{"other_user_id", other.userId}});
        Post("relationship/add_relationship/", {{"other_user_id", 1}}, other);
    };
    befriend();
    for (int i = 0; i < 2; ++i)
        Write(other.userId, "Hi!");
    EXPECT_EQ(inboxOf(other).Get("private_message_unread_count"), 2);
    Relate("break_relationship/", {{"other_user_id", other.userId}, {"bidirectional", true}});
    for (const Value& inbox : {inboxOf(other), Post("private_message/get_inbox/", {})}) {
        EXPECT_EQ(inbox.Get("private_message_previews").AsList().Count(), 0);
        EXPECT_EQ(inbox.Get("private_message_unread_count"), 0);
    }
    // The messages are gone but their numbers aren't given out again: after 1 and 2 the next is 3.
    // Writing is still possible without the friendship.
    EXPECT_EQ(Write(other.userId, "Hi again!").Get("private_messages").Get("messages").AsList()[0].Get("id"), 3);

    befriend();
    // Taking back only one's own side has the same effect here, because the other side has already
    // accepted.
    Relate("break_relationship/", {{"other_user_id", other.userId}, {"bidirectional", false}});
    EXPECT_EQ(inboxOf(other).Get("private_message_previews").AsList().Count(), 0) << "a request withdrawn too late";
}

TEST_F(LocalServerChat, FriendsFollowEachOtherUntilOneIsBlocked) {
    const DictionaryRef other{{"other_user_id", hazel}};
    server.Perform(hazel, "game/relationship/add_relationship/", {{"other_user_id", 1}});
    // Hazel follows the player, but the player doesn't follow her yet. The field turns true only
    // with the player's own request below.
    EXPECT_EQ(server.Saved("followers.900001.is_followed"), false);
    const Value follower = Relate("add_relationship/", other).Get("followers").Get("900001");
    EXPECT_EQ(follower.Get("is_followed"), true);
    EXPECT_EQ(follower.Get("username"), "Hazel") << "a changed row is sent whole";
    EXPECT_EQ(Relate("get_online_friends/", {}).Get("online_friend_ids"), ListRef{hazel});
    EXPECT_EQ(Relate("get_other_user_friends_count/", other).Get("friends_count"), 1);

    Relate("safe_break_relationship_bidirectional/", other);
    // Read from Hazel's side, to show that breaking it off removes her entry as well as the
    // player's.
    EXPECT_TRUE(server.Saved("followed.1", hazel).IsNull());
    const DictionaryRef block{{"blocked_user_id", hazel}, {"blocked", true}};
    EXPECT_EQ(Post("message/v2/set_blocked_user/", block).Get("blocked_users").Get("900001").Get("username"), "Hazel");
    // The block works in both directions. The player gets an answer that says why, and Hazel's
    // attempt throws because it goes through `Perform`.
    EXPECT_THAT(Write(hazel, "Hello?").ToString(), HasSubstr("You've blocked"));
    EXPECT_THROW(
        server.Perform(hazel, "game/private_message/send_private_message/", {{"to_user_id", 1}, {"message", "Hello?"}}),
        Refusal);

    // The map says that notice 1 is known, so only notice 2 comes. The login below names nothing
    // and gets both.
    const Value notices = Post("poll/notices/", {{"notices_last_id_map", R"({"0": 1})"}}).Get("notices_map").Get("0");
    ASSERT_EQ(notices.AsList().Count(), 1);
    EXPECT_EQ(notices.AsList()[0].Get("type"), 53);
    EXPECT_EQ(notices.AsList()[0].Get("id"), 2);
    const Value atLogin = Post("auth/resume_connection/", {{"client_secret", server.ClientSecret()}})
                              .Get("game_state")
                              .Get("notices_map")
                              .Get("0");
    EXPECT_EQ(atLogin.AsList().Count(), 2) << "what comes only later is taken for news";
}

TEST_F(LocalServerChat, OneWhoCannotBeAddedKeepsNobodyElseFromIt) {
    for (const int userId : {hazel, willow})
        server.Perform(userId, "game/relationship/add_relationship/", {{"other_user_id", 1}});
    Say(hazel, "set_blocked_user/", {{"blocked_user_id", 1}, {"blocked", true}});
    const auto add = [&](const ListRef& ids) { return Relate("add_relationships/", {{"other_user_ids", ids}}); };
    // Hazel has blocked the player and 77 is nobody's id, but Willow is still added. The call is
    // refused only when nobody in the list can be added, as with Hazel alone.
    EXPECT_EQ(add({hazel, 77, willow}).Get("followed").AsDictionary().Keys(), std::vector<std::string>{"900002"});
    EXPECT_THAT(add({hazel}).ToString(), HasSubstr("has blocked you"));
}

TEST_F(LocalServerChat, PeopleAreListedAsTheyAreByNowUntilTheyHaveLeft) {
    const TestPlayer other = server.CreatePlayer();
    const std::string id = ToText(other.userId);
    Post("relationship/add_relationship/", {{"other_user_id", 1}}, other);
    Say(1, "set_blocked_user/", {{"blocked_user_id", other.userId}, {"blocked", true}});
    // The new name comes after the request and the block, so the lists pass only if they look
    // names up when they are read. The request is still listed although its sender is blocked.
    Post("user/consume_rename_token/", {{"item_id", 601}, {"new_name", "Juniper"}}, other);
    const auto requests = [&] { return Relate("get_followers/", {}).Get("followers_full").Get(id); };
    const auto blocked = [&] { return Post("message/v2/get_blocked_users/", {}).Get("blocked_users").Get(id); };
    EXPECT_EQ(requests().Get("username"), "Juniper");
    EXPECT_EQ(blocked().Get("username"), "Juniper");
    Post("account_deletion/request_user_account_deletion/", {}, other);
    EXPECT_TRUE(requests().IsNull());
    EXPECT_TRUE(blocked().IsNull());
}

TEST_F(LocalServerChat, PlayersAreFoundByAPartOfTheirName) {
    // The space in front is ignored, and so is the difference between capital and small letters.
    // An empty search finds nobody instead of everybody.
    const Value found = Post("user/search_by_name/", {{"username", " HAZ"}}).Get("other_users");
    EXPECT_EQ(found.AsDictionary().Keys(), std::vector<std::string>{"900001"});
    EXPECT_EQ(found.Get("900001").Get("group_info").Get("group_tag"), "OWL");
    EXPECT_EQ(Post("user/search_by_name/", {{"username", ""}}).Get("other_users"), DictionaryRef());
    // An unknown id is left out and doesn't make the whole request fail.
    const Value previews = Post("user/get_user_previews/", {{"other_user_ids", ListRef{hazel, 77}}});
    EXPECT_EQ(previews.Get("user_previews").AsDictionary().Keys(), std::vector<std::string>{"900001"});
}

TEST_F(LocalServerChat, ReportsSayWhyAndAreNotTooMany) {
    const auto report = [&](const char* context) {
        return Post("message/report_message_with_context/", {{"message", "Boo"},
                                                             {"message_timestamp", 1},
                                                             {"source_type", 0},
                                                             {"reason", 2},
                                                             {"context", context},
                                                             {"reported_user_id", hazel}});
    };
    // A refused report doesn't start the waiting time, since the next one is accepted at once.
    // Only the accepted one makes the third wait.
    EXPECT_THAT(report("Rude").ToString(), HasSubstr("a few more words"));
    EXPECT_FALSE(report("She says Boo to geese.").Get("last_reported_message_timestamp").IsNull());
    EXPECT_THAT(report("She says Boo to geese.").ToString(), HasSubstr("wait"));
}

TEST_F(LocalServerChat, ANewcomerHasMailToRead) {
    const ListRef mails = Post("poll/mail/", {{"last_id", 0}}).Get("mails").AsList();
    ASSERT_EQ(mails.Count(), 2);
    Post("message/mark_mail_read/", {{"mail_id", 2}});
    // The poll goes by id and not by whether a mail was read. Mail 2 is therefore sent again, now
    // marked as read.
    const ListRef unread = Post("poll/mail/", {{"last_id", 1}}).Get("mails").AsList();
    ASSERT_EQ(unread.Count(), 1);
    EXPECT_EQ(unread[0].Get("data").Get("read"), true);
}

TEST_F(LocalServerChat, OnlyTheLatestMailIsKept) {
    server.WithState([](State& state) {
        for (int letter = 0; letter < 100; ++letter)
            SendMail({state, 1}, "Mabel", "Today", "Nothing.");
    });
    const ListRef mails = Post("poll/mail/", {{"last_id", 0}}).Get("mails").AsList();
    // The two mails from the beginning and these 100 make 102. The oldest two are dropped, so the
    // list starts with id 3.
    EXPECT_EQ(mails.Count(), 100);
    EXPECT_EQ(mails[0].Get("id"), 3);
    // Mail 1 no longer exists here, but marking it as read must still succeed.
    EXPECT_TRUE(Post("message/mark_mail_read/", {{"mail_id", 1}}).Get("exception").IsNull())
        << "a client still shows what it was sent";
}

} // namespace
} // namespace LocalServer
