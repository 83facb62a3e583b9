#include "localserver/realm/visits.h"

#include "localserver/cast/deeds.h"
#include "localserver/common/attributes.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/heroes/heroes.h"
#include "localserver/realm/activities.h"
#include "localserver/realm/attacks.h"
#include "localserver/realm/defence.h"
#include "localserver/realm/errands.h"
#include "localserver/realm/fights.h"
#include "localserver/realm/rallies.h"
#include "runtime/format.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr int secondsOfFight = 6;
/// Rivals with this classification or a higher one can only be visited by a rally.
constexpr int bossClassification = 2;

SiteType TypeOf(const DictionaryRef& site) {
    return site.At("object_type").As<SiteType>();
}

SiteType SiteTypeFor(Intent intent) {
    switch (intent) {
    case Intent::SoloPve:
    case Intent::RallyPve: return SiteType::Rival;
    case Intent::SoloPvp:
    case Intent::RallyPvp:
    case Intent::Defend:
    // The members of a rally first meet at their leader's home.
    case Intent::JoinPvpRally:
    case Intent::JoinPveRally: return SiteType::Home;
    // Gathering means working at a job.
    case Intent::Gathering:
    case Intent::AttackAtJob: return SiteType::Job;
    case Intent::Dumping: return SiteType::Fund;
    case Intent::Idle:
    case Intent::AttackInLobby: return SiteType::Lobby;
    }
    Call::RefuseParameter("intent");
}

void RequireUnlockedLevel(const Player& player, const Value& definition, const char* attribute, const char* refusal) {
    if (definition.Get("level").As<float>() > Attribute(player, attribute))
        throw Refusal(refusal);
}

Reward EnergyCostOf(const Value& rival) {
    return {RewardType::Energy, rival.Get("energy_type").As<int>(), rival.Get("energy_cost").As<int64_t>()};
}

void PayForRival(const Player& player, const Value& rival, Intent intent) {
    RequireUnlockedLevel(
        player, rival, "pve_level_unlock",
        "This rival is too strong for you now. Open “Research” in the menu to unlock stronger rivals.");
    if (intent == Intent::SoloPve && rival.Get("classification").As<int>() >= bossClassification)
        throw Refusal(
            "This rival is too strong for a single Razeze. Tap “Group Drama” to attack together with your Crew.");
    Charge(player, EnergyCostOf(rival));
}

/// Refuses the call if another march of the player is in that lobby or on the way there.
void RequireNoOtherMarchAt(const Player& player, const DictionaryRef& lobby) {
    for (const DictionaryRef& march : AllObjects(player.state, marchesKind)) {
        if (march.At("owner_user_id") == Value(player.Id()) && DestinationOf(march) == ObjectKey(lobby))
            throw Refusal("Only one of your Razezes can wait here, and one is already here or on the way.");
    }
}

/// Reports that a rally was called off, if its target still exists. The report goes to the leader, to the players whose
/// marches have arrived to join, and to the target if it is a player.
void ReportCalledOffRally(const Player& owner, const DictionaryRef& march) {
    const bool isOnRival = IntentOf(march) == Intent::RallyPve;
    if (const auto site = FindObject(owner.state, sitesKind, DestinationOf(march)))
        ReportInterruption(owner, march, *site, isOnRival ? Outcome::RallyOnRivalCalledOff : Outcome::CalledOff);
}

/// Starts a fight. For a rally, the activity was already added when the rally began.
void StartFight(const Player& owner, const DictionaryRef& march, const DictionaryRef& site) {
    DictionaryRef fight;
    if (IsRally(march)) {
        const ObjectKey key(ActivityType::Fight, *DetailOf(march, Detail::ActivityId));
        fight = FindObject(owner.state, activitiesKind, key).value();
    } else {
        fight = AddActivity(owner, march, site, ActivityType::Fight);
    }
    StartActivity(owner, march, fight, secondsOfFight);
    // Computes the whole fight now, although it has only begun.
    DecideFight(owner, march, fight, site);
}

void FinishFight(const Player& owner, const DictionaryRef& march, const DictionaryRef& fight,
                 const std::optional<DictionaryRef>& site) {
    const auto attackedMarch = AttackedMarchOf(owner.state, march);
    const bool haveAttackersWon = ApplyFightResult(owner.state, fight, site);
    if (IsRally(march))
        EndRally(owner.state, march);
    if (!haveAttackersWon || !attackedMarch)
        return;
    // The attackers have beaten a hero at a job or in a lobby, who must now go home.
    const Player loser = OwnerOf(owner.state, *attackedMarch);
    BreakOffVisit(loser, *attackedMarch);
    GoHome(loser, *attackedMarch);
    // `site` isn't null, because the loser was there. But `BreakOffVisit` removes a job that is used up.
    const auto remainingSite = FindObject(owner.state, sitesKind, ObjectKey(*site));
    if (IntentOf(march) == Intent::AttackAtJob && remainingSite)
        TakeJob(owner, march, *remainingSite);
}

void EndActivity(const Player& owner, const DictionaryRef& march, const DictionaryRef& activity) {
    const auto site =
        FindObject(owner.state, sitesKind,
                   {activity.At("site_object_type").As<int>(), activity.At("site_object_id").As<int64_t>()});
    EndObject(owner.state, activitiesKind, activity);
    switch (activity.At("object_type").As<ActivityType>()) {
    case ActivityType::Fight: FinishFight(owner, march, activity, site); break;
    // A job isn't removed while a hero works there. But a fund can be removed while a hero hands over a gift.
    case ActivityType::Gathering: EndJob(owner, march, activity, site.value()); break;
    case ActivityType::Dumping:
        if (site)
            HandGiftOver(owner, march, activity, *site);
        else
            RefundGift(owner, march);
        break;
    case ActivityType::RallyMeeting: break; // Never comes here: `rallies.cpp` ends the meeting.
    }
}

const Feature feature([](Game& game) {
    game.AddEvent(activityEndEvent, [](const Player& owner, const DictionaryRef& arguments) {
        const int64_t id = arguments.At("activity_id").As<int64_t>();
        const auto activity = FindObject(owner.state, activitiesKind, {arguments.At("activity_type").As<int>(), id});
        // The activity has already ended if the march has left early.
        if (!activity)
            return;
        const DictionaryRef march =
            FindObject(owner.state, marchesKind, {marchType, arguments.At("march_id").As<int64_t>()}).value();
        EndActivity(owner, march, *activity);
        // The march goes home now, unless it has taken over the job of a player whom it has beaten.
        if (march.At("stationing_object_id") == Value(id))
            GoHome(owner, march);
    });
});

} // namespace

const Value& DefinitionOf(const DictionaryRef& site) {
    const char* table = TypeOf(site) == SiteType::Rival ? "pves"
                        : TypeOf(site) == SiteType::Job ? "resource_nodes"
                                                        : "reward_dumps";
    return World::RequireRow(table, DefinitionIdOf(site).As<int>());
}

std::string TargetName(const DictionaryRef& site) {
    switch (TypeOf(site)) {
    case SiteType::Home: return site.At("owner_username").AsText();
    case SiteType::Lobby: return site.At("name").AsText();
    default: return DefinitionOf(site).Get("name").AsText();
    }
}

std::vector<Reward> RewardsOf(const Value& definition) {
    std::vector<Reward> rewards;
    for (const Value& description : definition.Get("reward_descriptions").AsOrDefault<ListRef>()) {
        const auto least = description.Get("min_count").As<int64_t>(),
                   most = description.Get("max_count").As<int64_t>();
        // The average isn't random, so every call returns the same amounts.
        const int64_t average = (least + most) / 2;
        rewards.push_back(
            {description.Get("reward_type").As<RewardType>(), description.Get("reward_asset_id").As<int>(), average});
    }
    return rewards;
}

ExperienceGain GainExperience(const Player& owner, const DictionaryRef& march, const Value& definition) {
    const DictionaryRef hero = HeroOf(owner, march);
    const auto previousExperience = hero.At("experience").As<int64_t>();
    // Neighbours gain no experience, so that there is always somebody whom a new player can beat.
    const int64_t maxGain = IsNeighbour(owner) ? 0 : std::max<int64_t>(ExperienceToLastLevelOfTier(hero), 0);
    SetExperience(owner, hero, previousExperience + std::min(maxGain, definition.Get("experience").As<int64_t>()));
    return {previousExperience, hero.At("experience").As<int64_t>()};
}

void CheckAndPayVisit(const Call& call, const Player& player, const DictionaryRef& site, Intent intent) {
    if (TypeOf(site) != SiteTypeFor(intent))
        throw Refusal("Your Razeze can't do this here. Choose another place.");
    if (IsAttack(intent))
        CheckAttackAndDropShield(call, player, site, intent);
    switch (intent) {
    case Intent::Defend: return CheckDefenceAndDropShield(player, site);
    case Intent::Dumping: return PayGift(call, player, site);
    case Intent::Gathering:
    case Intent::AttackAtJob:
        RequireUnlockedLevel(player, DefinitionOf(site), "gathering_node_level_unlock",
                             "You haven't unlocked this job yet. To unlock better paid jobs, research “Odd Jobs”.");
        if (intent == Intent::Gathering && !site.Get("owner_user_id").IsNull())
            throw Refusal("Somebody already has this job. Look for another job.");
        return;
    case Intent::SoloPve:
    case Intent::RallyPve: return PayForRival(player, DefinitionOf(site), intent);
    case Intent::Idle: return RequireNoOtherMarchAt(player, site); // The hero wants to wait in a lobby.
    default: return;
    }
}

void RegisterForFight(const Call& call, const Player& player, const DictionaryRef& march, const DictionaryRef& site) {
    const Intent intent = IntentOf(march);
    if (IsRally(march))
        return StartRally(player, march, site);
    if (intent == Intent::Defend)
        return JoinDefence(player.state, march, site);
    if (intent == Intent::JoinPveRally || intent == Intent::JoinPvpRally)
        return JoinRally(call, player, march);
    if (intent == Intent::AttackAtJob || intent == Intent::AttackInLobby) {
        // Notes which march is attacked at its job or in its lobby, and whose it is.
        SetDetail(march, Detail::TargetMarchId, call.Long("target_march_id"));
        const DictionaryRef attackedMarch = AttackedMarchOf(player.state, march).value(); // Reads the detail above.
        SetDetail(march, Detail::TargetUserId, attackedMarch.At("owner_user_id"));
    }
}

void ReportMissingSiteAndRefundEnergy(const Player& owner, const DictionaryRef& march) {
    // The site no longer exists. These parts of its record can be restored from the march.
    const DictionaryRef site{{"object_type", march.At("destination_site_object_type")},
                             {"object_id", march.At("destination_site_object_id")},
                             {"level", DefinitionIdOfTarget(march).value_or(0)},
                             {"size", 0},
                             {"components", ListRef()}};
    for (const char* axis : {"x", "y", "z"})
        site[axis] = march.At(Format("destination_{0}", axis));
    switch (IntentOf(march)) {
    case Intent::SoloPve:
    case Intent::RallyPve:
        ReportInterruption(owner, march, site, Outcome::RivalHasGone);
        return Grant(owner, EnergyCostOf(DefinitionOf(site)));
    case Intent::Gathering: return ReportMissedJob(owner, march, site);
    default: return; // The caller gives a gift back, or ends a rally. Any other visit simply ends.
    }
}

void RefundGiftOrEndRally(const Player& owner, const DictionaryRef& march) {
    if (IntentOf(march) == Intent::Dumping)
        RefundGift(owner, march);
    if (IsRally(march))
        EndRally(owner.state, march);
}

bool TryToVisit(const Player& owner, const DictionaryRef& march, const DictionaryRef& site) {
    const Intent intent = IntentOf(march);
    if (const auto obstacle = IsAttack(intent) ? ObstacleTo(owner.state, march, site) : std::nullopt) {
        ReportInterruption(owner, march, site, *obstacle);
        return false;
    }
    switch (intent) {
    case Intent::Idle: StationAtSite(march, site); return true;
    case Intent::Defend: return StayToDefend(owner, march, site);
    case Intent::JoinPvpRally:
    case Intent::JoinPveRally: return WaitForRally(owner.state, march);
    case Intent::Gathering:
        if (!site.Get("owner_user_id").IsNull()) {
            ReportMissedJob(owner, march, site);
            return false;
        }
        TakeJob(owner, march, site);
        return true;
    case Intent::Dumping: BringGift(owner, march, site); return true;
    default: StartFight(owner, march, site); return true;
    }
}

void BreakOffVisit(const Player& owner, const DictionaryRef& march) {
    const Intent intent = IntentOf(march);
    if (intent == Intent::JoinPveRally || intent == Intent::JoinPvpRally)
        throw Refusal("This Razeze has joined a rally (a group attack), and can't come home before the rally is over.");
    const bool isOnTheWay = !IsStationed(march);
    if (isOnTheWay) {
        // Comes before the rally's end, because the report also goes to players whose marches have arrived to join it.
        if (IsRally(march))
            ReportCalledOffRally(owner, march);
        return RefundGiftOrEndRally(owner, march);
    }
    const bool onlyWaitsOrDefends = march.At("stationing_model_type") == Value(ModelType::Site);
    if (onlyWaitsOrDefends)
        return;
    if (march.At("stationing_object_type") != Value(ActivityType::Gathering))
        throw Refusal("This Razeze is busy. Wait until they've finished.");
    const auto work = FindObject(owner.state, activitiesKind,
                                 {ActivityType::Gathering, march.At("stationing_object_id").As<int64_t>()});
    EndActivity(owner, march, work.value());
}

} // namespace LocalServer
