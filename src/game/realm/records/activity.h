#pragma once

#include "game/realm/records/activity_type.h"
#include "game/realm/records/march_type.h"
#include "game/realm/records/realm_object.h"
#include "game/realm/records/realm_range.h"
#include "game/realm/records/site_type.h"
#include "runtime/date_time.h"
#include "runtime/dictionary.h"

namespace Pellory {

class AbstractTimerTracker;
struct March;

enum class ActivityState { ALLOW_JOIN = 1, ACTIVITY_OBJECT_ENDED };
enum class ActivityProgression { SCHEDULED = 1, IN_PROGRESS };

/// An event at a site that marches take part in: a combat, a rally's gathering of forces, a harvest.
struct Activity : RealmObject {
    /// The kinds of march that take part in each kind of activity.
    static const Dictionary<ActivityType, std::vector<MarchType>> ACTIVITY_MARCH_TYPES;
    static const Dictionary<ActivityType, ActivityModelType> ACTIVITY_MODEL_TYPES;

    int x = 0;
    int y = 0;
    int z = 0;
    int siteObjectType = 0;
    int64_t siteObjectId = 0;
    int marchCount = 0;
    std::optional<uint64_t> capacity;
    std::optional<int64_t> scheduledTime;
    std::optional<int64_t> startTime;
    std::optional<int64_t> endTime;
    /// Set by the realm store when it adds the activity.
    ActivityProgression activityProgress{};

    ActivityType GetActivityType() const { return static_cast<ActivityType>(objectType); }
    SiteType SiteSiteType() const { return static_cast<SiteType>(siteObjectType); }
    RealmKey SiteKey() const { return {siteObjectType, siteObjectId}; }
    uint64_t Capacity() const { return capacity.value_or(0); }
    bool IsInRange(const RealmRange& range) const { return range.Contains(x, y); }
    bool IsInFrustumRange(const RealmFrustumRange& frustum) const {
        return RealmCoordinate{x, y}.IsInFrustumRange(frustum);
    }

    std::optional<int> InitiatorMarchObjectType() const { return NumberSlot<int>(0); }
    std::optional<int64_t> InitiatorMarchObjectId() const { return NumberSlot<int64_t>(1); }
    std::optional<RealmKey> InitiatorMarchKey() const;
    /// The targeted user. Logs an error when the description is too short to say.
    std::optional<int> TargetId() const;
    std::optional<int> TargetGroupId() const { return NumberSlot<int>(3); }

    std::optional<DateTime> ScheduledDateTime() const;
    std::optional<DateTime> StartDateTime() const;
    std::optional<DateTime> EndDateTime() const;
    std::optional<DateTime> ScheduledOrStartDateTime() const;
    bool IsInstant() const { return endTime && (!startTime || *startTime >= *endTime); }

    bool IsGatheringActivity() const { return GetActivityType() == ActivityType::RESOURCE_GATHERING; }
    bool AllowJoin() const;
    /// The type of the activity, under the same object id, in which this one's reinforcements gather.
    std::optional<ActivityType> ReinforceActivityType() const;
    bool IsRallyActivity() const;

    /// These two are null when the store does not hold the object.
    Ref<Activity> ReinforceActivity() const;
    Ref<March> InitiatorMarch() const;

    bool IsScheduled() const;
    bool IsStarted() const;
    bool IsEnded() const;
    bool IsOngoing() const { return IsStarted() && !IsEnded(); }
    /// Also when the server has ended it early.
    bool IsActivityObjectEnded() const;
    bool IsGathering() const { return IsGatheringActivity() && IsOngoing(); }
    /// As its owner, or as the target of a combat.
    bool InvolvesMe() const;

    static void Describe(Fields<Activity>& fields);
};

class ActivityExtension {
public:
    /// Those that have an end come first, by their end; the others follow by their scheduled time.
    static int CombatActivityCompare(const Activity& a1, const Activity& a2);

    /// What is left in a node, which falls steadily to the gathering's `size` at its end, and on from there to 0.
    static float GetCurrentNodeAmount(const Ref<Activity>& gathering, float startingAmount);
    static bool TargetingMeOrMyClanMember(const Activity& activity);
    /// Whether the march started the activity, or is the target of the one that did.
    static bool InvolvesMarch(const Activity& activity, const March& march);
    static Ref<AbstractTimerTracker> GetActivityTimerTracker(const Activity& activity);
    static std::string ToDebugString(const Activity& activity);
};

} // namespace Pellory
