#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// What a player has done for a crew counts for no other.
void ForgetCrewPoints(const Player& player);

/// In a run that is not over.
int64_t PointsInContest(const Player& player, int runId);
void SetPointsInContest(const Player& player, int runId, int64_t points);

} // namespace LocalServer
