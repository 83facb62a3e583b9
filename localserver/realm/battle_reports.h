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

/// What clients show of an encounter. It has no rounds when that was not played.
ValueDictionary ReportOn(const Encounter& encounter, const ValueDictionary& site, Outcome outcome);

/// Its id is one of an activity, or of none. Clients keep the first copy that they get, so it must be whole by then.
/// Returns the document, which has room for more.
ValueDictionary KeepReport(State& state, int64_t id, const ValueDictionary& report);
ValueDictionary DocumentOfReport(State& state, int64_t id);
/// Unless the inbox of somebody who was in it still leads there.
void ForgetReport(State& state, int64_t id);

/// The players in a report, of either side or of both.
std::vector<Player> PlayersIn(State& state, const Value& report, std::optional<Side> side = {});
/// Tells a player that there is a report to read.
void AnnounceReport(const Player& player, const Value& report);

} // namespace LocalServer
