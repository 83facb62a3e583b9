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

constexpr int collaborativeConflict = 1;
/// The member of a report's document that maps each fighter's id to their health after the fight.
constexpr const char* healthAfterFightKey = "health";

enum class MarchState { Win = 2, Loss = 3 };

bool IsRival(const DictionaryRef& site) {
    return site.At("object_type") == Value(SiteType::Rival);
}

bool IsCollaborative(const Value& definition) {
    return definition.Get("conflict_type") == Value(collaborativeConflict);
}

Party PartyOf(State& state, Side side, const DictionaryRef& march) {
    const Player owner = OwnerOf(state, march);
    return PartyOf(owner, side, {HeroOf(owner, march)});
}

std::vector<Party> PartiesDefendingHome(State& state, const DictionaryRef& home) {
    const Player host = OwnerOf(state, home);
    std::vector<Party> parties{PartyOf(host, Side::Defending, DefendersAtHome(host))};
    for (const DictionaryRef& helper : HelpersAt(state, home))
        parties.push_back(PartyOf(state, Side::Defending, helper));
    return parties;
}

std::vector<Party> DefendersAgainst(State& state, const DictionaryRef& march, const DictionaryRef& site) {
    if (IsRival(site))
        return {RivalsAt(site)};
    if (const auto target = AttackedMarchOf(state, march))
        return {PartyOf(state, Side::Defending, *target)};
    return PartiesDefendingHome(state, site);
}

/// Returns the march, followed by the marches that have joined its rally and have arrived in time.
std::vector<DictionaryRef> WithJoiners(State& state, const DictionaryRef& march) {
    std::vector<DictionaryRef> marches = ArrivedJoinersOf(state, march);
    marches.insert(marches.begin(), march);
    return marches;
}

/// Takes the winners' loot from the losing player, and returns it for the report.
ListRef TakeSpoils(State& state, const DictionaryRef& march, const DictionaryRef& site) {
    const auto target = AttackedMarchOf(state, march);
    const std::vector<DictionaryRef> winners = WithJoiners(state, march);
    return target ? LootMarch(OwnerOf(state, *target), *target, winners) : LootHome(OwnerOf(state, site), winners);
}

/// Returns the highest row of "pve_reward_tiers" that the score has reached, or null. Rivals have such rows only if
/// players collaborate with them instead of fighting them.
Value ReachedRewardTier(const Value& definition, int64_t score) {
    Value highest;
    for (const auto& [key, tier] : definition.Get("pve_reward_tiers").AsOrDefault<DictionaryRef>()) {
        if (tier.Get("required_score").As<int64_t>() <= score &&
            tier.Get("reward_tier").As<int>() > highest.Get("reward_tier").AsOr(0))
            highest = tier;
    }
    return highest;
}

/// Returns what each attacker receives from a rival, in the form that the report needs.
ListRef PaymentsOfRival(const Value& definition, int64_t score, const std::vector<Player>& attackers) {
    const bool isCollaboration = IsCollaborative(definition);
    const Value tier = isCollaboration ? ReachedRewardTier(definition, score) : Value();
    const ListRef loot;
    for (const Player& attacker : attackers) {
        for (const Reward& reward : RewardsOf(isCollaboration ? tier : definition)) {
            const DictionaryRef record = reward.Write();
            record["owner_type"] = OwnerType::Player;
            record["owner_id"] = attacker.Id();
            record["reward_tier"] = tier.Get("reward_tier");
            loot.Add(record);
        }
    }
    return loot;
}

DictionaryRef HealthByFighter(const Encounter& encounter) {
    const DictionaryRef health;
    for (const Party& party : encounter.parties) {
        for (const Fighter& fighter : party.fighters)
            health[ToText(fighter.id)] = fighter.health;
    }
    return health;
}

/// Returns the march with which the hero is out, or null.
std::optional<DictionaryRef> MarchOf(const Player& player, const DictionaryRef& hero) {
    if (hero.Get("location_id").IsNull())
        return std::nullopt;
    return FindObject(player.state, marchesKind, {marchType, hero.At("location_id").As<int64_t>()});
}

/// Gives an attacker's march the loot that the report lists. After a victory over a rival, the hero can also gain
/// experience.
void GiveLoot(const Player& owner, const DictionaryRef& march, const Value& report) {
    if (report.Get("attacker_victory") == Value(true) && report.Get("defender_type") == Value(OwnerType::World)) {
        // If the defender is a rival, this member has the id of the rival's definition.
        const int rivalId = report.Get("defender_group_id").As<int>();
        GainExperience(owner, march, World::RequireRow("pves", rivalId));
        CountAction(owner, "defeat_pve");
    }
    for (const Value& loot : report.Get("encounter_loot").AsList()) {
        if (loot.Get("owner_id") == Value(owner.Id()))
            AddLoot(owner, march, Reward::Read(loot));
    }
}

void ApplyResultToPlayer(State& state, const Value& report, const Value& participant, const Value& healthAfterFight) {
    const Player player(state, participant.Get("owner_id").As<int>());
    const bool isAttacker = participant.Get("side") == Value(Side::Attacking);
    const bool hasWon = report.Get("attacker_victory") == Value(isAttacker);
    for (const auto& [id, fighter] : participant.Get("encounter_heroes").AsDictionary()) {
        const DictionaryRef hero = player.RequireRow("user_heroes", fighter.Get("hero_type").As<int>());
        const int lostHealth = fighter.Get("hero_health").As<int>() - healthAfterFight.Get(id).As<int>();
        ReduceHealth(player, hero, lostHealth);
        const auto march = MarchOf(player, hero);
        if (!march)
            continue;
        // The "size" of this component is the hero's health.
        march->At("components").AsList().Get(0).AsDictionary().Set("size", hero.At("health"));
        if (!isAttacker)
            continue;
        march->Set("state", hasWon ? MarchState::Win : MarchState::Loss);
        GiveLoot(player, *march, report);
    }
}

/// Reduces the health of a rival's characters to what is left of it after this fight. It may already be lower, since
/// other players can fight them at the same time.
void ApplyResultToRival(State& state, const DictionaryRef& site, const Value& rivalParty,
                        const Value& healthAfterFight) {
    for (const auto& [id, character] : rivalParty.Get("encounter_heroes").AsDictionary()) {
        for (const Value& component : site.At("components").AsList()) {
            // A rival has at most one character of each type.
            if (component.Get("component_id") != character.Get("hero_type"))
                continue;
            const int currentHealth = component.Get("size").As<int>();
            component.AsDictionary().Set("size", std::min(currentHealth, healthAfterFight.Get(id).As<int>()));
        }
    }
    // Removes the characters without health, because clients would still show them.
    std::erase_if(site.At("components").AsList().Items(),
                  [](const Value& component) { return component.Get("size") == Value(0); });
    if (HealthOf(site) == 0)
        RemoveUsedUpSite(state, site);
}

} // namespace

std::vector<Party> AttackersOf(const Player& owner, const DictionaryRef& march) {
    std::vector<Party> parties;
    for (const DictionaryRef& attacker : WithJoiners(owner.state, march))
        parties.push_back(PartyOf(owner.state, Side::Attacking, attacker));
    return parties;
}

void DecideFight(const Player& owner, const DictionaryRef& march, const DictionaryRef& activity,
                 const DictionaryRef& site) {
    std::vector<Party> parties = AttackersOf(owner, march);
    std::ranges::move(DefendersAgainst(owner.state, march, site), std::back_inserter(parties));
    Encounter encounter(std::move(parties));
    encounter.isCollaboration = IsRival(site) && IsCollaborative(DefinitionOf(site));
    encounter.Play();

    // The attackers can also win while the rival still has health, by winning most rounds.
    const bool isRivalExhausted = IsRival(site) && !encounter.IsStanding(Side::Defending);
    const DictionaryRef report =
        ReportOn(encounter, site, isRivalExhausted ? Outcome::RivalIsExhausted : Outcome::Fought);
    report["start_time"] = activity.At("start_time");
    report["end_time"] = activity.At("end_time");
    report["is_rally"] = IsRally(march);
    if (encounter.IsWonByAttackers() || encounter.isCollaboration) {
        const std::vector<Player> attackers = PlayersIn(owner.state, report, Side::Attacking);
        report["encounter_loot"] = IsRival(site) ? PaymentsOfRival(DefinitionOf(site), encounter.score, attackers)
                                                 : TakeSpoils(owner.state, march, site);
    }
    const DictionaryRef document = KeepReport(owner.state, activity.At("object_id").As<int64_t>(), report);
    document[healthAfterFightKey] = HealthByFighter(encounter); // `ApplyFightResult` applies it when the activity ends.
}

bool ApplyFightResult(State& state, const DictionaryRef& activity, const std::optional<DictionaryRef>& site) {
    const DictionaryRef document = DocumentOfReport(state, activity.At("object_id").As<int64_t>());
    const Value &report = document.At("report"), &healthAfterFight = document.At(healthAfterFightKey);
    for (const auto& [id, participant] : report.Get("encounter_participants").AsDictionary()) {
        if (participant.Get("owner_type") == Value(OwnerType::Player))
            ApplyResultToPlayer(state, report, participant, healthAfterFight);
        else if (site)
            ApplyResultToRival(state, *site, participant, healthAfterFight);
    }
    for (const Player& player : PlayersIn(state, report))
        AnnounceReport(player, report);
    const bool haveAttackersWon = report.Get("attacker_victory") == Value(true);
    if (haveAttackersWon && site && site->At("object_type") == Value(SiteType::Home))
        GiveConsolationTo(OwnerOf(state, *site), report);
    return haveAttackersWon;
}

bool WouldWin(const Player& attacker, int heroType, const Player& host) {
    std::vector<Party> parties = PartiesDefendingHome(host.state, HomeOf(host));
    parties.push_back(PartyOf(attacker, Side::Attacking, {FindOrAddHero(attacker, heroType)}));
    Encounter encounter(std::move(parties));
    encounter.Play();
    return encounter.IsWonByAttackers();
}

} // namespace LocalServer
