/*
 * Ranks players by the status of their rooms, and answers two calls with the result: one about the
 * caller and one about another player. Both use `Standing`, which computes the scores of all
 * players anew each time, so nothing has to be kept up to date.
 */
#include "localserver/common/attributes.h"
#include "localserver/core/feature.h"

namespace LocalServer {
namespace {

constexpr int townhallLandId = 1;

/// The rooms' status alone; the client adds that of furniture and heroes.
float Score(const Player& player) {
    return Attribute(player, "protected_status_addition");
}

ValueDictionary Standing(const Player& player) {
    const float score = Score(player);
    int rank = 1;
    // Counts only higher scores, so equal players share a rank: scores of 50, 30, 30 and 10 give
    // the ranks 1, 2, 2 and 4.
    for (const Player& rival : Player::All(player.state))
        rank += Score(rival) > score;
    const ValueDictionary standing = player.Rows("user").Clone();
    // The fraction is dropped only here, after ranking. So 30.7 and 30.2 both show 30 but differ
    // in rank.
    standing["score"] = static_cast<int>(score);
    standing["rank"] = rank;
    return standing;
}

void GetOwnStanding(Call& call, const Player& player) {
    call.answer["user_status_leaderboard_user_info"] = Standing(player);
}

void GetOtherUser(Call& call) {
    const Player other(call.state, call.Int("other_user_id"));
    const ValueDictionary user = other.Rows("user").Clone();
    user["townhall_level"] = other.Row("user_lands", townhallLandId).Get("building_level");
    call.answer["other_user"] = ValueDictionary{{"user", user}, {"user_leaderboard_info", Standing(other)}};
}

const Feature feature([](Game& game) {
    game.AddCall("game/leaderboard/get_user_status_leaderboard/", GetOwnStanding);
    game.AddCall("game/user/get_other_user_packet/", GetOtherUser);
});

} // namespace
} // namespace LocalServer
