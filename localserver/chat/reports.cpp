/*
 * Takes a player's complaint about a chat message or a wall comment and writes it to the console
 * as a warning. The player's data only keeps the time of the latest report, separately for chat
 * and walls, so a report of one kind doesn't delay the other.
 */
#include "localserver/common/written.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "runtime/console.h"
#include "runtime/format.h"
#include "runtime/unicode.h"

namespace LocalServer {
namespace {

enum class Source { Chat, Wall };

void ReportMessage(Call& call, const Player& player) {
    const Value& config = World::Setting("config");
    const Player reported(call.state, call.Int("reported_user_id"));
    const std::string context =
        WrittenText(call, "context", config.Get("reported_message_context_max_length").As<int>());
    if (Utf16Length(context) < config.Get("reported_message_context_min_length").As<int>())
        throw Refusal("Please write a few more words about what's wrong.");
    // Only the value 1 means a wall comment. Any other number uses the time for chat messages.
    const bool isAboutWall = static_cast<Source>(call.Int("source_type")) == Source::Wall;
    Value& lastReportTime =
        player[isAboutWall ? "last_reported_wall_comment_timestamp" : "last_reported_message_timestamp"];
    // Without an earlier report the saved time counts as 0. With a cooldown of 60 seconds, a
    // report at 1000 blocks others until 1060.
    if (player.Now() <
        lastReportTime.AsOrDefault<int64_t>() + config.Get("reported_message_cooldown_seconds").As<int>())
        throw Refusal("You've just reported something. Please wait a little before you report again.");
    // Set only after all checks, so a refused report doesn't prolong the wait.
    lastReportTime = player.Now();
    Console::LogWarning(Format("User {0} reports a message of user {1} for reason {2}: {3}", player.Id(), reported.Id(),
                               call.Int("reason"), context));
}

const Feature feature([](Game& game) {
    game.AddMember({.key = "last_reported_message_timestamp"});
    game.AddMember({.key = "last_reported_wall_comment_timestamp"});
    game.AddCall("game/message/report_message_with_context/", ReportMessage);
});

} // namespace
} // namespace LocalServer
