#pragma once

#include "localserver/realm/encounters.h"

namespace LocalServer {

/// How a fight ended, or why there was none.
enum class Outcome {
    Fought = 1,
    /// The rival was fought, and has no health left.
    RivalIsExhausted = 2,
    RivalHasGone = 3,
    IsShielded = 4,
    HomeHasMoved = 5,
    AreCrewmates = 6,
    CalledOff = 7,
    RallyOnRivalCalledOff = 8,
    TargetHasLeft = 13,
};

/// Returns the report of a fight, in the form in which clients receive it. The report has no rounds if the fight didn't
/// take place, for example because the opponent had moved. The caller adds the times, the loot, and whether it was a
/// rally.
DictionaryRef ReportOn(const Encounter& encounter, const DictionaryRef& site, Outcome outcome);

/// Saves the report of a fight. It must be complete, because clients keep the first version that they receive. `id` is
/// the id of the fight's activity. If the fight has none, the caller creates an id with `State::NextNumber`. Returns
/// the document with the report. The caller can add data to it that clients don't need.
DictionaryRef KeepReport(State& state, int64_t id, const DictionaryRef& report);
DictionaryRef DocumentOfReport(State& state, int64_t id);
/// Removes a report, unless a player who took part still has a notice of it in their inbox. The inboxes of neighbours
/// don't count.
void ForgetReportIfUnused(State& state, int64_t id);

/// Returns the players who took part, on one side or on both.
std::vector<Player> PlayersIn(State& state, const Value& report, std::optional<Side> side = {});
/// Adds a notice about the report to the player's inbox.
void AnnounceReport(const Player& player, const Value& report);

} // namespace LocalServer
