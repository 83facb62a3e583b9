/*
 * Answers questions about an activity from its raw fields: Unix times in seconds, numbers held in
 * `description`, and the integers `state` and `level`. Time tests use the server's clock, so an
 * answer can change between two calls although the activity hasn't. Related objects aren't kept
 * but looked up in RealmStore on each call: the initiator's march by a key from the description,
 * the reinforcement activity by its type and this activity's id. ActivityExtension builds on these
 * answers for sorting, gathering amounts, march checks and timers.
 */
#include "game/realm/records/activity.h"

#include "foundation/logging/logging.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/stores/time_sync_store.h"
#include "game/core/stores/user_store.h"
#include "game/groups/model/group_service.h"
#include "game/realm/model/marches/activity_timers.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_store.h"
#include "runtime/fields.h"
#include "runtime/format.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

// An absent time stays absent and doesn't become the start of 1970.
std::optional<DateTime> ToDateTime(std::optional<int64_t> timestamp) {
    return timestamp ? std::optional(DateTime::FromUnixSeconds(*timestamp)) : std::nullopt;
}

DateTime Now() {
    return TimeSyncStore::Instance().CurrentServerTime();
}

} // namespace

// Not every type has an entry: DEFENSIVE_REINFORCE and REWARD_DUMPING are absent, so a lookup must
// allow for a miss.
const Dictionary<ActivityType, std::vector<MarchType>> Activity::ACTIVITY_MARCH_TYPES{
    {ActivityType::COMBAT,
     {MarchType::PVE_OFFENSIVE_STATIC, MarchType::PVE_OFFENSIVE_DYNAMIC, MarchType::USER_REUSABLE}},
    {ActivityType::OFFENSIVE_REINFORCE, {MarchType::USER_REUSABLE}},
    {ActivityType::RESOURCE_GATHERING, {MarchType::USER_REUSABLE}},
    {ActivityType::WONDER_CAPTURING, {MarchType::USER_OFFENSIVE_DYNAMIC}},
    {ActivityType::OFFENSIVE_REINFORCE_WONDER, {MarchType::USER_REUSABLE}},
};

// A reinforcement activity shares the model type of the activity it supports. RESOURCE_GATHERING
// has no entry here, although it has one above.
const Dictionary<ActivityType, ActivityModelType> Activity::ACTIVITY_MODEL_TYPES{
    {ActivityType::COMBAT, ActivityModelType::CROWD_COMBAT},
    {ActivityType::OFFENSIVE_REINFORCE, ActivityModelType::CROWD_COMBAT},
    {ActivityType::WONDER_CAPTURING, ActivityModelType::WONDER_CAPTURING},
    {ActivityType::OFFENSIVE_REINFORCE_WONDER, ActivityModelType::WONDER_CAPTURING},
};

std::optional<RealmKey> Activity::InitiatorMarchKey() const {
    return GetObjectKeyOrNull(InitiatorMarchObjectType(), InitiatorMarchObjectId());
}

// An empty description gives null silently. One that has text but lacks part 2 also logs an error.
std::optional<int> Activity::TargetId() const {
    if (!description.empty() && !DescriptionPart(2))
        Logging::LogError(Format("Activity {0} has no target in its description", Key()));
    return DescriptionNumber<int>(2);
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

// The actual start wins over the planned one when both are set.
std::optional<DateTime> Activity::ScheduledOrStartDateTime() const {
    return ToDateTime(startTime ? startTime : scheduledTime);
}

// The state alone isn't enough: a COMBAT activity in state 1 still gives false, because marches
// join the reinforcement activity beside it.
bool Activity::AllowJoin() const {
    const ActivityType type = GetActivityType();
    return (type == ActivityType::OFFENSIVE_REINFORCE || type == ActivityType::OFFENSIVE_REINFORCE_WONDER) &&
           state == static_cast<int>(ActivityState::ALLOW_JOIN);
}

std::optional<ActivityType> Activity::ReinforceActivityType() const {
    switch (GetActivityType()) {
    case ActivityType::COMBAT: return ActivityType::OFFENSIVE_REINFORCE;
    case ActivityType::WONDER_CAPTURING: return ActivityType::OFFENSIVE_REINFORCE_WONDER;
    default: return std::nullopt;
    }
}

// The level separates a rally (2) from a solo attack (1) of the same type. The reinforcement
// activity itself gives false, because ReinforceActivityType has no answer for it.
bool Activity::IsRallyActivity() const {
    return ReinforceActivityType() && level == static_cast<int>(ActivityLevel::RALLY_COMBAT);
}

// A COMBAT activity with object id 7 finds its reinforcements under OFFENSIVE_REINFORCE and the
// same id 7.
Ref<Activity> Activity::ReinforceActivity() const {
    const std::optional<ActivityType> type = ReinforceActivityType();
    return type ? RealmStore::Instance().activities.Get({*type, objectId}) : nullptr;
}

Ref<March> Activity::InitiatorMarch() const {
    const std::optional<RealmKey> key = InitiatorMarchKey();
    return key ? RealmStore::Instance().marches.Get(*key) : nullptr;
}

// False from the scheduled second onward, whereas IsStarted and IsEnded turn true at their exact
// second. An unset time makes each of the three false.
bool Activity::IsScheduled() const {
    return scheduledTime && *ScheduledDateTime() > Now();
}

bool Activity::IsStarted() const {
    return startTime && *StartDateTime() <= Now();
}

bool Activity::IsEnded() const {
    return endTime && *EndDateTime() <= Now();
}

bool Activity::IsActivityObjectEnded() const {
    return state == static_cast<int>(ActivityState::ACTIVITY_OBJECT_ENDED) || IsEnded();
}

// Part 2 of the description is compared with the user's id only for COMBAT. An absent target
// equals no user, so it gives false.
bool Activity::InvolvesMe() const {
    return OwnedByMe() || (GetActivityType() == ActivityType::COMBAT && TargetId() == UserStore::Instance().UserId());
}

// `state`, `level` and `description` aren't listed because they aren't members of Activity itself
// but of its base.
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
    // Activities with an end time come first, because false is less than true.
    const auto sortKey = [](const Activity& activity) {
        // An activity that ends at 500 gets (false, 500), and one scheduled for 100 gets (true,
        // 100), so the first leads despite its later time. End times are thus compared only with
        // end times.
        return std::pair(!activity.endTime, activity.endTime ? activity.endTime : activity.scheduledTime);
    };
    return Compare(sortKey(a1), sortKey(a2));
}

// Follows a straight line between two amounts. With 1000 at the start, 400 at the end and times
// 100 and 300, the amount at 150 is 1000 - 600 / 200 * 50 = 850. Without a usable gathering, the
// starting amount is returned, or 0 if it is negative. Ruling out instant activities also keeps
// `duration` above zero for the division.
float ActivityExtension::GetCurrentNodeAmount(const Ref<Activity>& gathering, float startingAmount) {
    if (!gathering || !gathering->endTime || gathering->IsInstant() || startingAmount <= 0)
        return std::max(startingAmount, 0.0f);
    // There is a start time, because an activity without one counts as instant.
    const auto duration = static_cast<float>(int64_t{*gathering->endTime} - *gathering->startTime);
    // Both differences are taken before the conversion to float, whose 24 significant bits can't
    // hold present Unix seconds exactly.
    const auto elapsed = static_cast<float>((Now() - *gathering->StartDateTime()).TotalSeconds());
    // The size of a gathering is the amount that remains at its end.
    const auto amountAtEnd = static_cast<float>(gathering->Size());
    return std::max(startingAmount - (startingAmount - amountAtEnd) / duration * elapsed, 0.0f);
}

bool ActivityExtension::TargetingMeOrMyClanMember(const Activity& activity) {
    return GroupService::IsMyGroup(activity.TargetGroupId());
}

bool ActivityExtension::InvolvesMarch(const Activity& activity, const March& march) {
    // The initiator is recognized by its key alone, so this works even if the store lacks its
    // march. Finding the attacked march needs the initiator from the store; without it the answer
    // is false.
    if (activity.InitiatorMarchKey() == march.Key())
        return true;
    const Ref<March> initiator = activity.InitiatorMarch();
    const Ref<March> target = initiator ? MarchExtension::GetTargetMarch(*initiator) : nullptr;
    return target && target->Key() == march.Key();
}

Ref<AbstractTimerTracker> ActivityExtension::GetActivityTimerTracker(const Activity& activity) {
    // Find gives null for a type of activity that has no timer, and the tracker is then null too.
    const TimerType* type = ActivityTimerTrackerManager::activityTypeToTimerType.Find(activity.GetActivityType());
    return type ? TimerTrackingController::Instance().GetTracker(*type, activity.objectId) : nullptr;
}

std::string ActivityExtension::ToDebugString(const Activity& activity) {
    std::string text = Format("{0} - owner: {1} x: {2} y: {3} serverTime: {4}", activity.Key(), activity.ownerUsername,
                              activity.x, activity.y, Now());
    if (activity.startTime)
        text += Format(" StartDateTime: {0}", *activity.StartDateTime());
    if (activity.endTime)
        text += Format(" EndDateTime: {0}", *activity.EndDateTime());
    return text;
}

} // namespace Pellory
