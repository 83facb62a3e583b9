#include "localserver/realm/attacks.h"

#include "localserver/common/prerequisites.h"
#include "localserver/core/world.h"
#include "localserver/groups/crews.h"
#include "localserver/realm/fighters.h"
#include "localserver/realm/fights.h"
#include "localserver/realm/rallies.h"
#include "localserver/realm/shields.h"
#include "runtime/format.h"

namespace LocalServer {
namespace {

void RequireMinimumLevel(const DictionaryRef& home, const char* setting) {
    const Value& minimum = World::Setting("config").Get(setting);
    if (home.At("level").As<int>() < minimum.AsOr(0))
        throw Refusal(Format("Your target needs to have at least Living Room Lv {0}", minimum));
}

bool IsAgainstHome(Intent intent) {
    return intent == Intent::SoloPvp || intent == Intent::RallyPvp;
}

/// Whether the march can be attacked at that site, because it waits or works there. A march that is fighting or handing
/// over a gift can't be attacked.
bool CanBeAttacked(const DictionaryRef& march, const ObjectKey& site) {
    const bool isInOtherActivity = march.Get("stationing_model_type") == Value(ModelType::Activity) &&
                                   march.At("stationing_object_type") != Value(ActivityType::Gathering);
    return IsStationed(march) && !isInOtherActivity && DestinationOf(march) == site;
}

Player AttackedPlayer(const Call& call, const DictionaryRef& site, Intent intent) {
    if (IsAgainstHome(intent))
        return OwnerOf(call.state, site);
    const auto march = FindObject(call.state, marchesKind, {marchType, call.Long("target_march_id")});
    if (!march || !CanBeAttacked(*march, ObjectKey(site)))
        throw Refusal("You can't attack this Razeze any more: they've left, or they're busy.");
    return OwnerOf(call.state, *march);
}

} // namespace

bool IsAttack(Intent intent) {
    return IsAgainstHome(intent) || intent == Intent::AttackAtJob || intent == Intent::AttackInLobby;
}

void CheckAttackAndDropShield(const Call& call, const Player& player, const DictionaryRef& site, Intent intent) {
    const Player target = AttackedPlayer(call, site, intent);
    const DictionaryRef home = HomeOf(target);
    if (target.Id() == player.Id())
        throw Refusal("You can't attack yourself.");
    if (CrewIdOf(player) && CrewIdOf(player) == CrewIdOf(target))
        throw Refusal("You can't attack members of your own Crew.");
    // The next checks are only for attacks on homes, and not for attacks on marches at a job or in a lobby.
    if (intent == Intent::RallyPvp) {
        RequireMinimumLevel(home, "min_rally_pvp_encounter_target_level");
    } else if (intent == Intent::SoloPvp) {
        RequireUnfolded(player, "SOLO_PVP_ENCOUNTER");
        RequireMinimumLevel(home, "min_solo_pvp_encounter_target_level");
    }
    if (IsAgainstHome(intent) && IsShielded(player.state, home))
        throw Refusal("This home is protected from attacks right now. Choose another home.");
    // An attacker loses their own shield, and can't use a new one for a while.
    DropShield(player);
    ForbidShieldAfterAttack(player, /*targetLevel=*/home.At("level").As<int>());
}

std::optional<DictionaryRef> AttackedMarchOf(State& state, const DictionaryRef& march) {
    const auto id = DetailOf(march, Detail::TargetMarchId);
    const auto target = id ? FindObject(state, marchesKind, {marchType, *id}) : std::nullopt;
    return target && CanBeAttacked(*target, DestinationOf(march)) ? target : std::nullopt;
}

std::optional<Outcome> ObstacleTo(State& state, const DictionaryRef& march, const DictionaryRef& site) {
    // An attack on another player is either against their home or against one of their marches.
    if (!IsAgainstHome(IntentOf(march)))
        return AttackedMarchOf(state, march) ? std::nullopt : std::optional(Outcome::TargetHasLeft);
    const auto crewId = CrewIdOf(OwnerOf(state, march));
    if (crewId && crewId == CrewIdOf(OwnerOf(state, site)))
        return Outcome::AreCrewmates;
    if (HasHomeMoved(site, march))
        return Outcome::HomeHasMoved;
    return IsShielded(state, site) ? std::optional(Outcome::IsShielded) : std::nullopt;
}

void ReportInterruption(const Player& owner, const DictionaryRef& march, const DictionaryRef& site, Outcome outcome) {
    std::vector<Party> parties = AttackersOf(owner, march);
    if (const auto target = DetailOf(march, Detail::TargetUserId))
        parties.push_back(PartyOf({owner.state, static_cast<int>(*target)}, Side::Defending, /*heroes=*/{}));
    else
        parties.push_back(RivalsAt(site));
    const Encounter neverPlayed(std::move(parties));
    const DictionaryRef report = ReportOn(neverPlayed, site, outcome);
    report["attacker_victory"] = false;
    report["is_rally"] = IsRally(march);
    report["start_time"] = owner.Now();
    report["end_time"] = owner.Now();
    // A report has the id of its activity. Only a rally has an activity before it arrives, so the report on any other
    // march gets an unused id.
    const int64_t id = IsRally(march) ? *DetailOf(march, Detail::ActivityId) : owner.state.NextNumber(activitiesKind);
    KeepReport(owner.state, id, report);
    for (const Player& player : PlayersIn(owner.state, report)) {
        // The target is only told if the attacker has called off the attack, and not, for example, if the target's own
        // shield has prevented it.
        const bool isTarget = player.Id() == DetailOf(march, Detail::TargetUserId);
        if (!isTarget || outcome == Outcome::CalledOff)
            AnnounceReport(player, report);
    }
}

} // namespace LocalServer
