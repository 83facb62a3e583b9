/*
 * Checks what players may change about how others see them: their name, their picture, the
 * comments on their wall, and who may write there. The tests post requests as the fixture's
 * player, as a second created player or as hazel, and then read the answer or the saved state.
 * What is set up early in a test matters later, because a refused request must leave the state as
 * it was for the accepted one that follows.
 */
#include "tests/localserver/game_fixture.h"

#include <gmock/gmock.h>

namespace LocalServer {
namespace {

constexpr int hazel = 900001, reviewingCrew = 2;
constexpr int nameTag = 601, peacock = 613, panda = 618;

class LocalServerProfiles : public LocalServerGame {
protected:
    // The key "exception" in the answer decides alone. Its text is not looked at, so a request
    // that is refused for another reason than the expected one passes too.
    bool IsRefused(std::string_view path, const DictionaryRef& parameters) {
        return Post(path, parameters).AsDictionary().Contains("exception");
    }

    // Keeps only the texts, in the order of the answer, so that a whole wall can be compared with
    // a plain list in one step.
    static Value CommentsIn(const Value& answer) {
        const ListRef texts;
        for (const Value& comment : answer.Get("comments").AsList())
            texts.Add(comment.Get("comment"));
        return texts;
    }
};

TEST_F(LocalServerProfiles, ATokenIsSpentOnlyOnAGoodName) {
    const auto isRefused = [&](const std::string& name) {
        return IsRefused("user/consume_rename_token/", {{"item_id", nameTag}, {"new_name", name}});
    };
    for (const char* name : {"", "  ", "HAZEL", "Juni per", "OverTwentyCharactersLong"})
        EXPECT_TRUE(isRefused(name)) << name;
    // None of the five refused names has cost the token.
    EXPECT_EQ(server.Saved("user_items.601.count"), Value(1));
    // Blanks around a name are cut off, as the saved "Juniper" shows, while the blank inside "Juni
    // per" is refused.
    EXPECT_FALSE(isRefused(" Juniper "));
    // The count is already 0 here. The same name is accepted once more without a token, but
    // another name, such as "Jupiter", is not.
    EXPECT_FALSE(isRefused("Juniper")) << "the answer was lost";
    EXPECT_EQ(server.Saved("user.username"), Value("Juniper"));
    EXPECT_EQ(server.Saved("user_items.601.count"), Value(0));
    EXPECT_TRUE(isRefused("Jupiter"));
}

TEST_F(LocalServerProfiles, WhoeverHasLeftFreesTheirNameAndWaitsForNothing) {
    const TestPlayer leaving = server.CreatePlayer();
    const std::string name = server.Saved("user.username", leaving.userId).AsText();
    const DictionaryRef rename{{"item_id", nameTag}, {"new_name", name}};
    const DictionaryRef gift{
        {"to_user_id", leaving.userId}, {"reward_type", 3}, {"reward_id", 101}, {"amount", 1}, {"message", ""}};
    server.SetLivingRoom(3);
    server.SetLivingRoom(3, leaving.userId);
    EXPECT_TRUE(IsRefused("user/consume_rename_token/", rename));
    // Read before the gift is sent, so that the comparison at the end covers both the sending and
    // the return.
    const Value count = server.Saved("user_items.101.count");
    EXPECT_FALSE(IsRefused("gift/send_gift_request/", gift));
    const Value application = Post("group/request_join/", {{"group_id", reviewingCrew}}, leaving).Get("group_info");
    EXPECT_EQ(application.Get("group_id"), reviewingCrew);
    Post("account_deletion/request_user_account_deletion/", {}, leaving);
    EXPECT_FALSE(IsRefused("user/consume_rename_token/", rename));
    EXPECT_TRUE(IsRefused("gift/send_gift_request/", gift));
    EXPECT_EQ(server.Saved("user_items.101.count"), count) << "what was not accepted comes back";
    EXPECT_EQ(server.Saved("group_info", leaving.userId), Value()) << "nobody can let them in";
}

TEST_F(LocalServerProfiles, OnlyAPictureThatIsFreeOrOwnedIsWorn) {
    const auto isRefused = [&](int id, int type = 1) {
        return IsRefused("user/select_avatar/", {{"avatar_type", type}, {"avatar_id", id}});
    };
    EXPECT_TRUE(isRefused(panda, 2));
    EXPECT_TRUE(isRefused(peacock));
    // The player owns item 601, as the token test shows. Owning something does not make it a
    // picture.
    EXPECT_TRUE(isRefused(nameTag));
    EXPECT_FALSE(isRefused(panda));
    server.ChangePlayer(R"({"user_items": {"613": {"counter_unit_id": 613, "count": 1}}})");
    EXPECT_FALSE(isRefused(peacock));
}

TEST_F(LocalServerProfiles, AWallKeepsTheNewestCommentsAndOnlyItsOwnerDeletesThem) {
    const DictionaryRef note{{"to_user_id", player.userId}, {"comment", "Hello!"}};
    // One more than the wall keeps, so the oldest comment has to go.
    for (int i = 0; i < 51; ++i)
        server.Perform(hazel, "game/message/post_user_comment/", note);
    const Value wall = Post("message/get_user_comments/", {{"other_user_id", player.userId}}).Get("comments");
    EXPECT_EQ(wall.AsList().Count(), 50);
    EXPECT_GT(wall.AsList()[0].Get("id").As<int>(), wall.AsList()[1].Get("id").As<int>());

    EXPECT_EQ(CommentsIn(Post("message/post_user_comment/", {{"to_user_id", hazel}, {"comment", "Hi!"}})),
              Value(ListRef{"Hi!"}));
    const Value others = Post("message/get_user_comments/", {{"other_user_id", hazel}}).Get("comments");
    // The player wrote this comment, but it stands on hazel's wall. The next line deletes one that
    // hazel wrote on the player's wall, so the wall decides and not the author.
    EXPECT_TRUE(IsRefused("message/delete_user_comments/", {{"comment_id_list", others.AsList()[0].Get("id")}}));
    EXPECT_FALSE(IsRefused("message/delete_user_comments/", {{"comment_id_list", wall.AsList()[0].Get("id")}}));

    EXPECT_TRUE(IsRefused("message/post_user_comment/", {{"to_user_id", hazel}, {"comment", std::string(201, 'a')}}));
    EXPECT_TRUE(IsRefused("message/set_status_message/", {{"message", std::string(101, 'a')}}));
    // Comes last, because the comment posted to hazel above must still be accepted.
    server.Perform(hazel, "game/message/v2/set_blocked_user/", {{"blocked_user_id", player.userId}, {"blocked", true}});
    EXPECT_TRUE(IsRefused("message/post_user_comment/", {{"to_user_id", hazel}, {"comment", "Why?"}}));
}

} // namespace
} // namespace LocalServer
