#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// For what is a deed by its record, and not by a call.
void CountForContests(const Player& player, const std::string& action);

/// What a player has done for a crew counts for no other.
void ForgetCrewPoints(const Player& player);

/// In a run that is not over.
int64_t PointsInContest(const Player& player, int runId);
void SetPointsInContest(const Player& player, int runId, int64_t points);

} // namespace LocalServer
