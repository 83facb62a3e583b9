/*
 * Stores each player's motto and wall comments in that player's saved data, and answers the calls
 * that read or change them. Comments are saved with the id of their writer, and AnswerWithComments
 * looks up the writer's profile whenever it builds an answer. WriteOnWall keeps the newest comment
 * first and doesn't check whether the writer may contact the owner, so PostComment does that
 * before it writes.
 */
#include "localserver/chat/walls.h"

#include "localserver/chat/blocks.h"
#include "localserver/common/written.h"
#include "localserver/core/feature.h"
#include "localserver/players/profiles.h"

// The profile of a player shows their motto, and a wall on which others write comments. The code calls the motto the
// status message.

namespace LocalServer {
namespace {

constexpr const char* statusKey = "status_message";
constexpr const char* wallKey = "wall";
constexpr int maxStatusLength = 100;
constexpr int maxCommentLength = 200;
constexpr int maxComments = 50;

// Also works for a player who has never set a motto: the message is then an empty text.
DictionaryRef RecordOfMotto(const Player& player) {
    const Value& saved = player.Saved().Get(statusKey);
    return {{"user_id", player.Id()},
            {"game_id", 1},
            {"message", saved.Get("message").AsOrDefault<std::string>()},
            {"last_date_changed", saved.Get("date")}};
}

void AnswerWithComments(Call& call, const ListRef& comments) {
    const ListRef records = ListAt(call.answer, "comments");
    for (const Value& comment : comments) {
        const Player writer(call.state, comment.Get("user_id").As<int>());
        records.Add(DictionaryRef{{"id", comment.Get("id")},
                                  {"user", ProfileOf(writer)},
                                  {"comment", comment.Get("comment")},
                                  {"timestamp", comment.Get("timestamp")},
                                  {"active", true}});
    }
}

void PostComment(Call& call, const Player& player) {
    const Player owner(call.state, call.Int("to_user_id"));
    RequireMayContact(player, owner);
    // The answer contains just the new comment, not the whole wall.
    AnswerWithComments(call, {WriteOnWall(player, owner, WrittenText(call, "comment", maxCommentLength))});
}

/// Deletes comments from the caller's own wall. If one of them isn't there, the call is refused, and none is deleted.
void DeleteComments(Call& call, const Player& player) {
    std::vector<Value>& comments = ListAt(player.Saved(), wallKey).Items();
    // An id that occurs twice in the list also leads to a refusal, because its comment is already
    // gone the second time.
    for (const int64_t id : call.Longs("comment_id_list")) {
        if (std::erase_if(comments, [&](const Value& comment) { return comment.Get("id") == Value(id); }) == 0)
            throw Refusal("This comment is no longer on your wall."); // Undoes the whole call.
    }
    // Answers with the comments that are left, so the client can replace its whole list.
    AnswerWithComments(call, ListAt(player.Saved(), wallKey));
}

const Feature feature([](Game& game) {
    game.AddCall("game/message/set_status_message/", [](Call& call, const Player& player) {
        SetMotto(player, OptionalText(call, "message", maxStatusLength));
        call.answer = RecordOfMotto(player);
    });
    game.AddCall("game/message/get_status_message/",
                 [](Call& call) { call.answer = RecordOfMotto({call.state, call.Int("other_user_id")}); });
    game.AddCall("game/message/get_user_comments/", [](Call& call) {
        AnswerWithComments(call, ListAt(Player(call.state, call.Int("other_user_id")).Saved(), wallKey));
    });
    game.AddCall("game/message/post_user_comment/", PostComment);
    game.AddCall("game/message/delete_user_comments/", DeleteComments);
});

} // namespace

void SetMotto(const Player& player, const std::string& message) {
    // Replaces the whole record, so the date changes even if the text is the same as before.
    player[statusKey] = DictionaryRef{{"message", message}, {"date", player.Now()}};
}

// The comment's id comes from a counter in the state that isn't tied to one wall, so it doesn't
// depend on how many comments the owner has.
DictionaryRef WriteOnWall(const Player& writer, const Player& owner, const std::string& text) {
    // The writer's name and avatar aren't saved with the comment, because they may change.
    const DictionaryRef comment{{"id", writer.state.NextNumber("wall_comments")},
                                {"user_id", writer.Id()},
                                {"comment", text},
                                {"timestamp", writer.Now()}};
    std::vector<Value>& comments = ListAt(owner.Saved(), wallKey).Items();
    // New comments go to the front, so cutting the end removes the oldest: with 51 comments, the
    // last one goes.
    comments.insert(comments.begin(), comment);
    if (comments.size() > maxComments)
        comments.resize(maxComments);
    return comment;
}

} // namespace LocalServer
