#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Gives the player points for an action, in all running contests that reward it. `action` is a key of the table
/// "action_records". Only `CountAction` needs to call this.
void CountForContests(const Player& player, const std::string& action);

/// Removes the points that the player has earned for crews in the contests that have not ended. Called when the
/// player's membership changes, since these points don't count for another crew.
void ForgetContestPointsForFormerCrew(const Player& player);

/// Returns the player's points in a run of a contest. The run must not have expired.
int64_t PointsInContest(const Player& player, int runId);
void SetPointsInContest(const Player& player, int runId, int64_t points);

} // namespace LocalServer
