#include "localserver/realm/fights.h"

#include "localserver/core/world.h"
#include "localserver/heroes/heroes.h"
#include "localserver/realm/attacks.h"
#include "localserver/realm/consolation.h"
#include "localserver/realm/defence.h"
#include "localserver/realm/fighters.h"
#include "localserver/realm/rallies.h"
#include "localserver/realm/spoils.h"
#include "localserver/realm/visits.h"
#include "localserver/research/action_records.h"
#include "runtime/format.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr int collaborative = 1;
/// The member of a report's document that maps each fighter's id to their health after the fight.
constexpr const char* healthKey = "health";

enum class MarchState { Win = 2, Loss = 3 };

bool IsRival(const ValueDictionary& site) {
    return site.At("object_type") == Value(SiteType::Rival);
}

bool IsCollaborative(const Value& definition) {
    return definition.Get("conflict_type") == Value(collaborative);
}

Party PartyOf(State& state, Side side, const ValueDictionary& march) {
    const Player owner = OwnerOf(state, march);
    return PartyOf(owner, side, {HeroOf(owner, march)});
}

std::vector<Party> DefendersAt(State& state, const ValueDictionary& home) {
    const Player host = OwnerOf(state, home);
    std::vector<Party> parties{PartyOf(host, Side::Defending, DefendersAtHome(host))};
    for (const ValueDictionary& helper : HelpersAt(state, home))
        parties.push_back(PartyOf(state, Side::Defending, helper));
    return parties;
}

std::vector<Party> DefendersOf(State& state, const ValueDictionary& march, const ValueDictionary& site) {
    if (IsRival(site))
        return {RivalsAt(site)};
    if (const auto target = TargetOf(state, march))
        return {PartyOf(state, Side::Defending, *target)};
    return DefendersAt(state, site);
}

/// Returns the march, followed by the marches that have joined its rally and have arrived in time.
std::vector<ValueDictionary> Together(State& state, const ValueDictionary& march) {
    std::vector<ValueDictionary> marches = JoinersOf(state, march);
    marches.insert(marches.begin(), march);
    return marches;
}

/// Takes the winners' loot from the losing player, and returns it for the report.
ValueList SpoilsOf(State& state, const ValueDictionary& march, const ValueDictionary& site) {
    const auto target = TargetOf(state, march);
    const std::vector<ValueDictionary> winners = Together(state, march);
    return target ? ShareLootOf(OwnerOf(state, *target), *target, winners) : ShareSpoils(OwnerOf(state, site), winners);
}

/// Returns the highest row of "pve_reward_tiers" that the score has reached, or null. Rivals have such rows only if
/// players collaborate with them instead of fighting them.
Value TierFor(const Value& definition, int64_t score) {
    Value reached;
    for (const auto& [key, tier] : definition.Get("pve_reward_tiers").AsOr<ValueDictionary>()) {
        if (tier.Get("required_score").As<int64_t>() <= score &&
            tier.Get("reward_tier").As<int>() > reached.Get("reward_tier").AsOr(0))
            reached = tier;
    }
    return reached;
}

/// Returns what each attacker receives from a rival, in the form that the report needs.
ValueList PayOf(const Value& definition, int64_t score, const std::vector<Player>& winners) {
    const bool isTogether = IsCollaborative(definition);
    const Value tier = isTogether ? TierFor(definition, score) : Value();
    const ValueList loot;
    for (const Player& winner : winners) {
        for (const Reward& reward : RewardsOf(isTogether ? tier : definition)) {
            const ValueDictionary record = reward.Write();
            record["owner_type"] = OwnerType::Player;
            record["owner_id"] = winner.Id();
            record["reward_tier"] = tier.Get("reward_tier");
            loot.Add(record);
        }
    }
    return loot;
}

ValueDictionary WriteHealth(const Encounter& encounter) {
    const ValueDictionary left;
    for (const Party& party : encounter.parties) {
        for (const Fighter& fighter : party.fighters)
            left[ToText(fighter.id)] = fighter.health;
    }
    return left;
}

/// Returns the march with which the hero is out, or null.
std::optional<ValueDictionary> MarchOf(const Player& player, const ValueDictionary& hero) {
    if (hero.Get("location_id").IsNull())
        return std::nullopt;
    return FindObject(player.state, marchesKind, {marchType, hero.At("location_id").As<int64_t>()});
}

/// Gives an attacker's march the loot that the report lists. After a victory over a rival, the hero can also gain
/// experience.
void TakeLoot(const Player& owner, const ValueDictionary& march, const Value& report) {
    if (report.Get("attacker_victory") == Value(true) && report.Get("defender_type") == Value(OwnerType::World)) {
        Learn(owner, march, World::RequireRow("pves", report.Get("defender_group_id").As<int>()));
        CountAction(owner, "defeat_pve");
    }
    for (const Value& loot : report.Get("encounter_loot").AsList()) {
        if (loot.Get("owner_id") == Value(owner.Id()))
            AddLoot(owner, march, Reward::Read(loot));
    }
}

void BringHome(State& state, const Value& report, const Value& participant, const Value& health) {
    const Player player(state, participant.Get("owner_id").As<int>());
    const bool isAttacker = participant.Get("side") == Value(Side::Attacking);
    const bool hasWon = report.Get("attacker_victory") == Value(isAttacker);
    for (const auto& [id, fighter] : participant.Get("encounter_heroes").AsDictionary()) {
        const ValueDictionary hero = player.RequireRow("user_heroes", fighter.Get("hero_type").As<int>());
        Hurt(player, hero, fighter.Get("hero_health").As<int>() - health.Get(id).As<int>());
        const auto march = MarchOf(player, hero);
        if (!march)
            continue;
        march->At("components").AsList().Get(0).AsDictionary().Set("size", hero.At("health"));
        if (!isAttacker)
            continue;
        march->Set("state", hasWon ? MarchState::Win : MarchState::Loss);
        TakeLoot(player, *march, report);
    }
}

/// Reduces the health of a rival's characters to what is left of it after this fight. It may already be lower, since
/// other players can fight them at the same time.
void WearDown(State& state, const ValueDictionary& site, const Value& rivals, const Value& health) {
    for (const auto& [id, rival] : rivals.Get("encounter_heroes").AsDictionary()) {
        for (const Value& component : site.At("components").AsList()) {
            if (component.Get("component_id") == rival.Get("hero_type"))
                component.AsDictionary().Set("size",
                                             std::min(component.Get("size").As<int>(), health.Get(id).As<int>()));
        }
    }
    // Removes the characters without health, because clients would still show them.
    std::erase_if(site.At("components").AsList().Items(),
                  [](const Value& component) { return component.Get("size") == Value(0); });
    if (HealthOf(site) == 0)
        UseUp(state, site);
}

} // namespace

std::vector<Party> AttackersOf(const Player& owner, const ValueDictionary& march) {
    std::vector<Party> parties;
    for (const ValueDictionary& attacker : Together(owner.state, march))
        parties.push_back(PartyOf(owner.state, Side::Attacking, attacker));
    return parties;
}

void BeginFight(const Player& owner, const ValueDictionary& march, const ValueDictionary& activity,
                const ValueDictionary& site) {
    std::vector<Party> parties = AttackersOf(owner, march);
    std::ranges::move(DefendersOf(owner.state, march, site), std::back_inserter(parties));
    Encounter encounter(std::move(parties));
    encounter.isTogether = IsRival(site) && IsCollaborative(DefinitionOf(site));
    encounter.Play();

    const bool isDone = IsRival(site) && !encounter.IsStanding(Side::Defending);
    const ValueDictionary report = ReportOn(encounter, site, isDone ? Outcome::RivalIsDone : Outcome::Normal);
    report["start_time"] = activity.At("start_time");
    report["end_time"] = activity.At("end_time");
    report["is_rally"] = IsRally(march);
    // Players who collaborate are paid for their score, even when they have not won.
    if (encounter.IsWonByAttackers() || encounter.isTogether)
        report["encounter_loot"] =
            IsRival(site) ? PayOf(DefinitionOf(site), encounter.score, PlayersIn(owner.state, report, Side::Attacking))
                          : SpoilsOf(owner.state, march, site);
    KeepReport(owner.state, activity.At("object_id").As<int64_t>(), report)[healthKey] = WriteHealth(encounter);
}

bool EndFight(State& state, const ValueDictionary& activity, const std::optional<ValueDictionary>& site) {
    const ValueDictionary document = DocumentOfReport(state, activity.At("object_id").As<int64_t>());
    const Value &report = document.At("report"), &health = document.At(healthKey);
    for (const auto& [id, participant] : report.Get("encounter_participants").AsDictionary()) {
        if (participant.Get("owner_type") == Value(OwnerType::Player))
            BringHome(state, report, participant, health);
        else if (site)
            WearDown(state, *site, participant, health);
    }
    for (const Player& player : PlayersIn(state, report))
        AnnounceReport(player, report);
    const bool isWon = report.Get("attacker_victory") == Value(true);
    if (isWon && site && site->At("object_type") == Value(SiteType::Home))
        ConsoleLoser(OwnerOf(state, *site), report);
    return isWon;
}

bool WouldWin(const Player& attacker, int heroType, const Player& host) {
    std::vector<Party> parties = DefendersAt(host.state, HomeOf(host));
    parties.push_back(PartyOf(attacker, Side::Attacking, {RecordOfHero(attacker, heroType)}));
    Encounter encounter(std::move(parties));
    encounter.Play();
    return encounter.IsWonByAttackers();
}

} // namespace LocalServer
