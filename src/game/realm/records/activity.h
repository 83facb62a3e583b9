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

/// Something that happens at a site and in which marches take part, such as a fight, a rally that waits for others, or
/// work at a job.
struct Activity : RealmObject {
    /// Maps types of activities to the types of marches that take part in them.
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
    /// Whether the activity was scheduled or in progress when the realm store received it.
    ActivityProgression activityProgress{};

    ActivityType GetActivityType() const { return static_cast<ActivityType>(objectType); }
    SiteType TypeOfSite() const { return static_cast<SiteType>(siteObjectType); }
    RealmKey SiteKey() const { return {siteObjectType, siteObjectId}; }
    uint64_t Capacity() const { return capacity.value_or(0); }
    bool IsInRange(const RealmRange& range) const { return range.Contains(x, y); }
    bool IsInFrustumRange(const RealmFrustumRange& frustum) const {
        return RealmCoordinate{x, y}.IsInFrustumRange(frustum);
    }

    std::optional<int> InitiatorMarchObjectType() const { return DescriptionNumber<int>(0); }
    std::optional<int64_t> InitiatorMarchObjectId() const { return DescriptionNumber<int64_t>(1); }
    std::optional<RealmKey> InitiatorMarchKey() const;
    /// Returns the id of the user against whom the activity is directed, or null if `description` lacks it.
    std::optional<int> TargetId() const;
    std::optional<int> TargetGroupId() const { return DescriptionNumber<int>(3); }
    /// Unless the target is a home, returns the id of the target's definition, such as that of a rival or a job. The
    /// server sends it in place of a crew's id.
    std::optional<int> TargetDefinitionId() const { return TargetGroupId(); }

    std::optional<DateTime> ScheduledDateTime() const;
    std::optional<DateTime> StartDateTime() const;
    std::optional<DateTime> EndDateTime() const;
    std::optional<DateTime> ScheduledOrStartDateTime() const;
    bool IsInstant() const { return endTime && (!startTime || *startTime >= *endTime); }

    bool IsGatheringActivity() const { return GetActivityType() == ActivityType::RESOURCE_GATHERING; }
    bool AllowJoin() const;
    /// Reinforcements for a rally gather in a second activity with the same object id. Returns the type of the second
    /// activity, or null if activities of this type have none.
    std::optional<ActivityType> ReinforceActivityType() const;
    bool IsRallyActivity() const;

    /// This and the next function return null if the store lacks the object.
    Ref<Activity> ReinforceActivity() const;
    Ref<March> InitiatorMarch() const;

    bool IsScheduled() const;
    bool IsStarted() const;
    bool IsEnded() const;
    bool IsOngoing() const { return IsStarted() && !IsEnded(); }
    /// Whether the end time has come, or the server has ended the activity earlier.
    bool IsActivityObjectEnded() const;
    bool IsGathering() const { return IsGatheringActivity() && IsOngoing(); }
    /// Whether the player owns the activity, or is attacked in it.
    bool InvolvesMe() const;

    static void Describe(Fields<Activity>& fields);
};

class ActivityExtension {
public:
    /// Compares two activities. Activities with an end time come first, in the order of these times. The others follow
    /// in the order of their scheduled times.
    static int CombatActivityCompare(const Activity& a1, const Activity& a2);

    /// Returns how much is left at a job now. While a hero gathers, this falls steadily from `startingAmount` to the
    /// activity's `size`.
    static float GetCurrentNodeAmount(const Ref<Activity>& gathering, float startingAmount);
    static bool TargetingMeOrMyClanMember(const Activity& activity);
    /// Returns true for the march that started the activity, and for the march that is attacked in it.
    static bool InvolvesMarch(const Activity& activity, const March& march);
    static Ref<AbstractTimerTracker> GetActivityTimerTracker(const Activity& activity);
    static std::string ToDebugString(const Activity& activity);
};

} // namespace Pellory
