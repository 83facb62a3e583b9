/*
 * Creates activities at sites and ties marches to them. `AddActivity` comes first, because
 * `StartActivity` needs the id and type of the finished object. `StartActivity` then links both
 * ways: the march stores the key of its activity, and the scheduled event carries the keys of
 * both.
 */
#include "localserver/realm/activities.h"

#include "runtime/format.h"

namespace LocalServer {

DictionaryRef AddActivity(const Player& owner, const DictionaryRef& march, const DictionaryRef& site, ActivityType type,
                          std::optional<int64_t> idOfFight) {
    // Takes a new number only if no id is given, so the second activity of a rally uses up none.
    const int64_t id = idOfFight ? *idOfFight : owner.state.NextNumber(activitiesKind);
    const bool isOfFight = type == ActivityType::Fight || type == ActivityType::RallyMeeting;
    const DictionaryRef activity{
        {"world_id", site.At("world_id")},
        {"x", site.At("x")},
        {"y", site.At("y")},
        {"z", site.At("z")},
        {"site_object_type", site.At("object_type")},
        {"site_object_id", site.At("object_id")},
        // The "level" of a march says whether it is a rally, and that of a job or a fund is the id of its definition.
        {"level", isOfFight ? march.At("level") : site.At("level")},
        {"march_count", 1},
        // Clients parse these four values.
        {"description", Format("{0},{1},{2},{3}", march.At("object_type"), march.At("object_id"),
                               TextOf(march, Detail::TargetUserId), TextOf(march, Detail::TargetGroupId))}};
    // The activity belongs to the owner of the march, and not to that of the site.
    CopyOwner(march, activity);
    return AddObject(owner.state, activitiesKind, {type, id}, activity);
}

void StartActivity(const Player& owner, const DictionaryRef& march, const DictionaryRef& activity, int seconds) {
    activity["start_time"] = owner.Now();
    // The same moment as that of the event below: a start at 1000 with 60 seconds gives 1060 for
    // both.
    activity["end_time"] = owner.Now() + seconds;
    SetDetail(march, Detail::ActivityId, activity.At("object_id"));
    SetDetail(march, Detail::ActivityOwnerId, owner.Id());
    SetDetail(march, Detail::ActivityType, activity.At("object_type"));
    StationIn(march, ModelType::Activity, activity);
    owner.Schedule(owner.Now() + seconds, activityEndEvent,
                   {{"march_id", march.At("object_id")},
                    {"activity_type", activity.At("object_type")},
                    {"activity_id", activity.At("object_id")}});
}

} // namespace LocalServer
