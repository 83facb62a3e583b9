#pragma once

#include "localserver/realm/encounters.h"

namespace LocalServer {

/// How a fight ended, or why there was none.
enum class Outcome {
    Normal = 1,
    RivalIsDone = 2,
    RivalHasGone = 3,
    IsShielded = 4,
    HasMoved = 5,
    HaveMadeUp = 6,
    CalledOff = 7,
    RallyOnRivalCalledOff = 8,
    HasLeft = 13,
};

/// The report of an encounter, as clients show it. It has no rounds unless the encounter was played.
ValueDictionary ReportOn(const Encounter& encounter, const ValueDictionary& site, Outcome outcome);

/// Saves a report. `id` is that of the fight's activity. If there is no such activity, it is a new id from the same
/// sequence. The report must be complete, because clients keep the first version that they get. Returns the document,
/// in which the caller can save more about the fight.
ValueDictionary KeepReport(State& state, int64_t id, const ValueDictionary& report);
ValueDictionary DocumentOfReport(State& state, int64_t id);
/// Removes a report, unless a player who took part still has a notice of it in their inbox.
void ForgetReport(State& state, int64_t id);

/// The players who took part, on one side or on both.
std::vector<Player> PlayersIn(State& state, const Value& report, std::optional<Side> side = {});
/// Tells a player that there is a report to read.
void AnnounceReport(const Player& player, const Value& report);

} // namespace LocalServer
