#include "localserver/realm/visits.h"

#include "localserver/common/attributes.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/heroes/heroes.h"
#include "localserver/realm/attacks.h"
#include "localserver/realm/fights.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr const char* endEvent = "visit_ends";
constexpr const char* ownerKeys[] = {"owner_user_id", "owner_username", "owner_group_id", "owner_group_name"};
constexpr int secondsOfFight = 6;
constexpr int secondsOfGiving = 6;
constexpr float percentBase = 10000;
/// A rival of this classification takes a whole crew.
constexpr int boss = 2;

enum class Station { Site = 1, Activity = 3 };

SiteType TypeOf(const ValueDictionary& site) {
    return site.At("object_type").As<SiteType>();
}

SiteType TargetFor(Intent intent) {
    switch (intent) {
    case Intent::SoloPve: return SiteType::Rival;
    case Intent::SoloPvp: return SiteType::Home;
    case Intent::Gathering: return SiteType::Job;
    case Intent::Dumping: return SiteType::Fund;
    case Intent::Idle: return SiteType::Lobby;
    default: break;
    }
    throw Refusal("Nobody does that in this city yet.");
}

void RequireUnlocked(const Player& player, const Value& definition, const char* attribute) {
    if (definition.Get("level").As<float>() > Attribute(player, attribute))
        throw Refusal("You have to research that first.");
}

Reward GiftFor(const Value& fund) {
    return {fund.Get("reward_type").As<RewardType>(), fund.Get("reward_id").As<int>(),
            fund.Get("reward_drop_increment").As<int64_t>()};
}

void PayGift(const Call& call, const Player& player, const Reward& gift) {
    const Value offered = call.ParsedJson("costs").Get(ToText(static_cast<int>(gift.type))).Get(ToText(gift.id));
    if (offered != Value(gift.amount))
        throw Refusal("They ask for something else by now.");
    Charge(player, gift);
}

void StationIn(const ValueDictionary& march, Station model, const ValueDictionary& object) {
    march["stationing_model_type"] = model;
    march["stationing_object_type"] = object.At("object_type");
    march["stationing_object_id"] = object.At("object_id");
}

/// Of a fight.
constexpr int soloLevel = 1;

ValueDictionary Begin(const Player& owner, const ValueDictionary& march, const ValueDictionary& site, ActivityType type,
                      int seconds) {
    const ValueDictionary activity{
        {"x", site.At("x")},
        {"y", site.At("y")},
        {"z", site.At("z")},
        {"site_object_type", site.At("object_type")},
        {"site_object_id", site.At("object_id")},
        {"level", type == ActivityType::Fight ? Value(soloLevel) : site.At("level")},
        {"march_count", 1},
        {"start_time", owner.Now()},
        {"end_time", owner.Now() + seconds},
        // The march that began it, then the player who is its target, and the target's crew or definition.
        {"description", Format("{0},{1},{2},{3}", march.At("object_type"), march.At("object_id"),
                               site.Get("owner_user_id"), ToText(DetailOf(march, Detail::TargetGroupId)))}};
    for (const char* key : ownerKeys)
        activity[key] = march.Get(key);
    AddObject(owner.state, activitiesKind, {type, owner.state.NextId(activitiesKind)}, activity);
    SetDetail(march, Detail::ActivityId, activity.At("object_id"));
    SetDetail(march, Detail::ActivityOwnerId, owner.Id());
    SetDetail(march, Detail::ActivityType, type);
    StationIn(march, Station::Activity, activity);
    owner.Schedule(
        owner.Now() + seconds, endEvent,
        {{"march_id", march.At("object_id")}, {"activity_type", type}, {"activity_id", activity.At("object_id")}});
    return activity;
}

void TakeJob(const Player& owner, const ValueDictionary& march, const ValueDictionary& job) {
    const float perMinute = DefinitionOf(job).Get("gathering_rate_per_min").As<float>() *
                            (1 + Attribute(owner, "gathering_rate") / percentBase);
    const int seconds = std::max(1, static_cast<int>(job.At("size").As<float>() * 60 / perMinute));
    const ValueDictionary work = Begin(owner, march, job, ActivityType::Gathering, seconds);
    work["size"] = 0;
    for (const char* key : ownerKeys)
        job[key] = march.Get(key);
    job["components"] = march.At("components").As<ValueList>().Clone();
}

/// With the share of the work that is done by now.
void EndJob(const Player& owner, const ValueDictionary& march, const ValueDictionary& work,
            const ValueDictionary& job) {
    const auto start = work.At("start_time").As<int64_t>(), end = work.At("end_time").As<int64_t>();
    const auto size = job.At("size").As<int64_t>();
    const int64_t earned = size * (owner.Now() - start) / (end - start);
    const Value& definition = DefinitionOf(job);
    const Reward pay{definition.Get("reward_type").As<RewardType>(), definition.Get("reward_id").As<int>(), earned};
    if (earned > 0) {
        AddLoot(owner, march, pay);
        ReportGathering(owner, march, work, job, pay, earned < size ? Lesson() : Learn(owner, march, definition));
    }
    for (const char* key : ownerKeys)
        job[key] = nullptr;
    job["components"] = ValueList();
    job["size"] = size - earned;
    if (earned >= size)
        UseUp(owner.state, job);
}

void Give(const Player& owner, const ValueDictionary& march, const ValueDictionary& visit,
          const ValueDictionary& fund) {
    const Value& definition = DefinitionOf(fund);
    for (const Reward& thanks : RewardsOf(definition))
        AddLoot(owner, march, thanks);
    ReportDumping(owner, visit, fund, GiftFor(definition), RewardsOf(definition));
    const int64_t left = fund.At("size").As<int64_t>() - GiftFor(definition).amount;
    fund["size"] = std::max<int64_t>(left, 0);
    if (left <= 0)
        UseUp(owner.state, fund);
}

void EndActivity(const Player& owner, const ValueDictionary& march, const ValueDictionary& activity) {
    const auto site =
        FindObject(owner.state, sitesKind,
                   {activity.At("site_object_type").As<int>(), activity.At("site_object_id").As<int64_t>()});
    switch (activity.At("object_type").As<ActivityType>()) {
    case ActivityType::Fight: EndFight(owner.state, activity, site); break;
    case ActivityType::Gathering: EndJob(owner, march, activity, site.value()); break;
    case ActivityType::Dumping:
        if (site)
            Give(owner, march, activity, *site);
        else
            ReturnGift(owner, march);
        break;
    }
    EndObject(owner.state, activitiesKind, activity);
}

const Feature feature([](Game& game) {
    game.AddEvent(endEvent, [](const Player& owner, const ValueDictionary& arguments) {
        const auto activity =
            FindObject(owner.state, activitiesKind,
                       {arguments.At("activity_type").As<int>(), arguments.At("activity_id").As<int64_t>()});
        // Nothing is left to end when the march has left early.
        if (!activity)
            return;
        const ValueDictionary march =
            FindObject(owner.state, marchesKind, {marchType, arguments.At("march_id").As<int64_t>()}).value();
        EndActivity(owner, march, *activity);
        GoHome(owner, march);
    });
});

} // namespace

const Value& DefinitionOf(const ValueDictionary& site) {
    const char* table = TypeOf(site) == SiteType::Rival ? "pves"
                        : TypeOf(site) == SiteType::Job ? "resource_nodes"
                                                        : "reward_dumps";
    return World::Row(table, site.At("level").As<int>());
}

std::string TargetName(const ValueDictionary& site) {
    switch (TypeOf(site)) {
    case SiteType::Home: return site.At("owner_username").AsText();
    case SiteType::Lobby: return site.At("name").AsText();
    default: return DefinitionOf(site).Get("name").AsText();
    }
}

std::vector<Reward> RewardsOf(const Value& definition) {
    std::vector<Reward> rewards;
    for (const Value& description : definition.Get("reward_descriptions").AsList()) {
        const int64_t sum = description.Get("min_count").As<int64_t>() + description.Get("max_count").As<int64_t>();
        rewards.push_back(
            {description.Get("reward_type").As<RewardType>(), description.Get("reward_asset_id").As<int>(), sum / 2});
    }
    return rewards;
}

Lesson Learn(const Player& owner, const ValueDictionary& march, const Value& definition) {
    const ValueDictionary hero = HeroOf(owner, march);
    const auto before = hero.At("experience").As<int64_t>();
    const int64_t room = std::max<int64_t>(ExperienceToCap(hero), 0);
    Improve(owner, hero, "experience", before + std::min(room, definition.Get("experience").As<int64_t>()));
    return {before, hero.At("experience").As<int64_t>()};
}

void PayForVisit(const Call& call, const Player& player, const ValueDictionary& site, Intent intent) {
    if (TypeOf(site) != TargetFor(intent))
        throw Refusal("That is not the place for it.");
    if (intent == Intent::Idle)
        return;
    if (intent == Intent::SoloPvp)
        return PrepareAttack(player, site, {player.state, site.At("owner_user_id").As<int>()}, intent);
    const Value& definition = DefinitionOf(site);
    if (intent == Intent::Dumping)
        return PayGift(call, player, GiftFor(definition));
    if (intent == Intent::Gathering) {
        RequireUnlocked(player, definition, "gathering_node_level_unlock");
        if (!site.Get("owner_user_id").IsNull())
            throw Refusal("Somebody has that job already.");
        return;
    }
    RequireUnlocked(player, definition, "pve_level_unlock");
    if (definition.Get("classification").As<int>() >= boss)
        throw Refusal("That takes more than one.");
    Charge(player,
           {RewardType::Energy, definition.Get("energy_type").As<int>(), definition.Get("energy_cost").As<int64_t>()});
}

void ReturnGift(const Player& owner, const ValueDictionary& march) {
    if (IntentOf(march) == Intent::Dumping)
        AddLoot(owner, march,
                GiftFor(World::Row("reward_dumps", static_cast<int>(DetailOf(march, Detail::TargetGroupId).value()))));
}

bool VisitSite(const Player& owner, const ValueDictionary& march, const ValueDictionary& site) {
    switch (IntentOf(march)) {
    case Intent::Idle: StationIn(march, Station::Site, site); return true;
    case Intent::Gathering:
        if (!site.Get("owner_user_id").IsNull())
            return false;
        TakeJob(owner, march, site);
        return true;
    case Intent::Dumping: Begin(owner, march, site, ActivityType::Dumping, secondsOfGiving); return true;
    case Intent::SoloPvp:
        if (const auto outcome = ObstacleAt(owner.state, march, site)) {
            ReportInterruption(owner, march, site, {owner.state, site.At("owner_user_id").As<int>()}, *outcome);
            return false;
        }
        [[fallthrough]];
    case Intent::SoloPve:
        BeginFight(owner, march, Begin(owner, march, site, ActivityType::Fight, secondsOfFight), site);
        return true;
    default: return false;
    }
}

void LeaveSite(const Player& owner, const ValueDictionary& march) {
    if (march.At("stationing_model_type") == Value(Station::Site))
        return;
    if (march.At("stationing_object_type") != Value(ActivityType::Gathering))
        throw Refusal("They have to finish this first.");
    const auto work = FindObject(owner.state, activitiesKind,
                                 {ActivityType::Gathering, march.At("stationing_object_id").As<int64_t>()});
    EndActivity(owner, march, work.value());
}

} // namespace LocalServer
