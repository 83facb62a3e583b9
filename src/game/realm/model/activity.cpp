/*
 * Answers questions about an activity in the realm from its raw fields: its target, its times,
 * whether players can join it and whether it is a rally. The tables relate activity types to march
 * types and model types. Missing times stay `nullopt` throughout, and the comparison at the end
 * relies on this to tell activities with an end time from the others.
 */
#include "game/realm/model/activity.h"

#include "foundation/logging/logging.h"
#include "runtime/fields.h"
#include "runtime/format.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

// A timestamp of 0 still counts as a time, the start of 1970. Only a missing one gives `nullopt`.
std::optional<DateTime> ToDateTime(std::optional<int> timestamp) {
    return timestamp ? std::optional(DateTime::FromUnixSeconds(*timestamp)) : std::nullopt;
}

} // namespace

// `USER_REUSABLE` appears under four types, so a march type alone doesn't identify the activity.
const Dictionary<ActivityType, std::vector<MarchType>> Activity::ACTIVITY_MARCH_TYPES{
    {ActivityType::COMBAT,
     {MarchType::PVE_OFFENSIVE_STATIC, MarchType::PVE_OFFENSIVE_DYNAMIC, MarchType::USER_REUSABLE}},
    {ActivityType::OFFENSIVE_REINFORCE, {MarchType::USER_REUSABLE}},
    {ActivityType::RESOURCE_GATHERING, {MarchType::USER_REUSABLE}},
    {ActivityType::WONDER_CAPTURING, {MarchType::USER_OFFENSIVE_DYNAMIC}},
    {ActivityType::OFFENSIVE_REINFORCE_WONDER, {MarchType::USER_REUSABLE}},
};

// A reinforcing activity has the same model as the one it reinforces. `RESOURCE_GATHERING` has no
// entry, so a lookup must allow for a missing key.
const Dictionary<ActivityType, ActivityModelType> Activity::ACTIVITY_MODEL_TYPES{
    {ActivityType::COMBAT, ActivityModelType::CROWD_COMBAT},
    {ActivityType::OFFENSIVE_REINFORCE, ActivityModelType::CROWD_COMBAT},
    {ActivityType::WONDER_CAPTURING, ActivityModelType::WONDER_CAPTURING},
    {ActivityType::OFFENSIVE_REINFORCE_WONDER, ActivityModelType::WONDER_CAPTURING},
};

std::optional<RealmKey> Activity::InitiatorMarchKey() const {
    return GetObjectKeyOrNull(InitiatorMarchObjectType(), InitiatorMarchObjectId());
}

std::optional<int> Activity::TargetId() const {
    // An empty description isn't logged. The error doesn't stop the function, which still returns
    // the result of `NumberSlot`.
    if (!description.empty() && !Slot(2))
        Logging::LogError(Format("Activity {0} has no target in its description", Key()));
    return NumberSlot<int>(2);
}

std::optional<DateTime> Activity::ScheduledDateTime() const {
    return ToDateTime(scheduledTime);
}

std::optional<DateTime> Activity::StartDateTime() const {
    return ToDateTime(startTime);
}

std::optional<DateTime> Activity::EndDateTime() const {
    return ToDateTime(endTime);
}

std::optional<DateTime> Activity::ScheduledOrStartDateTime() const {
    // The actual start wins over the plan: scheduled 100 and started 160 gives 160, and without a
    // start it gives 100.
    return ToDateTime(startTime ? startTime : scheduledTime);
}

bool Activity::AllowJoin() const {
    const ActivityType type = GetActivityType();
    return (type == ActivityType::OFFENSIVE_REINFORCE || type == ActivityType::OFFENSIVE_REINFORCE_WONDER) &&
           state == static_cast<int>(ActivityState::ALLOW_JOIN);
}

// The reinforcing types themselves give `nullopt`, as does `RESOURCE_GATHERING`.
std::optional<ActivityType> Activity::ReinforceActivityType() const {
    switch (GetActivityType()) {
    case ActivityType::COMBAT: return ActivityType::OFFENSIVE_REINFORCE;
    case ActivityType::WONDER_CAPTURING: return ActivityType::OFFENSIVE_REINFORCE_WONDER;
    default: return std::nullopt;
    }
}

bool Activity::IsRallyActivity() const {
    // Tests whether there is a reinforcing type, so only `COMBAT` and `WONDER_CAPTURING` can be
    // rallies.
    return ReinforceActivityType() && level == static_cast<int>(ActivityLevel::RALLY_COMBAT);
}

void Activity::Describe(Fields<Activity>& fields) {
    fields.Inherit<RealmObject>()
        .Add("x", &Activity::x)
        .Add("y", &Activity::y)
        .Add("z", &Activity::z)
        .Add("site_object_type", &Activity::siteObjectType)
        .Add("site_object_id", &Activity::siteObjectId)
        .Add("march_count", &Activity::marchCount)
        .Add("capacity", &Activity::capacity)
        .Add("scheduled_time", &Activity::scheduledTime)
        .Add("start_time", &Activity::startTime)
        .Add("end_time", &Activity::endTime)
        .Add("activity_progress", &Activity::activityProgress);
}

int ActivityExtension::CombatActivityCompare(const Activity& a1, const Activity& a2) {
    const auto rank = [](const Activity& activity) {
        // False sorts before true, so activities with an end time rank first, by that time. The
        // others follow by scheduled time, those without one leading. Example: ends at 500, ends
        // at 300 and scheduled for 100 without an end rank as 300, 500, 100.
        return std::pair(!activity.endTime, activity.endTime ? activity.endTime : activity.scheduledTime);
    };
    return Compare(rank(a1), rank(a2));
}

} // namespace Pellory
