#include "localserver/realm/attacks.h"

#include "localserver/common/prerequisites.h"
#include "localserver/core/world.h"
#include "localserver/groups/crews.h"
#include "localserver/realm/fighters.h"
#include "localserver/realm/shields.h"
#include "runtime/format.h"

namespace LocalServer {
namespace {

void RequireLevel(const ValueDictionary& home, const char* setting) {
    const Value& least = World::Setting("config").Get(setting);
    if (home.At("level").As<int>() < least.AsOr(0))
        throw Refusal(Format("Your target needs to have at least Living Room Lv {0}", least));
}

} // namespace

void PrepareAttack(const Player& player, const ValueDictionary& site, const Player& target, Intent intent) {
    const ValueDictionary home = HomeOf(target);
    if (target.Id() == player.Id())
        throw Refusal("That would be talking to yourself.");
    if (CrewIdOf(player) && CrewIdOf(player) == CrewIdOf(target))
        throw Refusal("You do not cause drama among your own Crew.");
    if (intent == Intent::RallyPvp) {
        RequireLevel(home, "min_rally_pvp_encounter_target_level");
    } else {
        RequireUnfolded(player, "SOLO_PVP_ENCOUNTER");
        RequireLevel(home, "min_solo_pvp_encounter_target_level");
    }
    if (ObjectKey(site) == ObjectKey(home) && IsShielded(player.state, home))
        throw Refusal("They do not want to be disturbed.");
    DropShield(player);
    PreventShield(player, home.At("level").As<int>());
}

std::optional<Outcome> ObstacleAt(State& state, const ValueDictionary& march, const ValueDictionary& home) {
    if (march.At("destination_x") != home.At("x") || march.At("destination_y") != home.At("y"))
        return Outcome::HasMoved;
    return IsShielded(state, home) ? std::optional(Outcome::IsShielded) : std::nullopt;
}

void ReportInterruption(const Player& owner, const ValueDictionary& march, const ValueDictionary& site,
                        const Player& target, Outcome outcome) {
    const Encounter encounter(
        {PartyOf(owner, Side::Attacking, {HeroOf(owner, march)}), PartyOf(target, Side::Defending, {})});
    const ValueDictionary report = ReportOn(encounter, site, outcome);
    report["attacker_victory"] = false;
    report["start_time"] = owner.Now();
    report["end_time"] = owner.Now();
    KeepReport(owner.state, owner.state.NextId(activitiesKind), report);
    AnnounceReport(owner, report);
}

} // namespace LocalServer
