/*
 * Chooses one set of nudges when the component starts, and keeps a copy of its definitions. A
 * handler on `beforeBackground` then turns each definition into a local notification. The
 * `Describe` functions tie the field names to the members that hold this data.
 */
#include "game/boot/nudge_notification_producer.h"

#include "engine/data/type_registry.h"
#include "game/core/notifications/notification_producer_helper.h"
#include "platform/device/local_notifications.h"
#include "runtime/fields.h"
#include "runtime/random.h"

namespace Pellory {

void NudgeNotificationDefinition::Describe(Fields<NudgeNotificationDefinition>& fields) {
    fields.Add("title", &NudgeNotificationDefinition::title)
        .Add("body", &NudgeNotificationDefinition::body)
        .Add("delayInHours", &NudgeNotificationDefinition::delayInHours)
        .Add("icon", &NudgeNotificationDefinition::icon);
}

void NudgeSetDefinition::Describe(Fields<NudgeSetDefinition>& fields) {
    fields.Add("enabled", &NudgeSetDefinition::enabled).Add("nudges", &NudgeSetDefinition::nudges);
}

void NudgeNotificationProducer::Describe(Fields<NudgeNotificationProducer>& fields) {
    fields.Add("nudgeSets", &NudgeNotificationProducer::nudgeSets);
}

void NudgeNotificationProducer::OnStart() {
    // The draw happens once per start, so repeated pauses schedule the same set.
    currentNudgeDefinitions = ChooseSet().nudges;
    LocalNotifications::Current().beforeBackground.Add({this, &NudgeNotificationProducer::ScheduleNudges});
}

const NudgeSetDefinition& NudgeNotificationProducer::ChooseSet() const {
    std::vector<const NudgeSetDefinition*> enabledSets;
    for (const NudgeSetDefinition& set : nudgeSets) {
        if (set.enabled)
            enabledSets.push_back(&set);
    }
    // The list must hold at least one set, even a disabled one, because `at` throws if it is
    // empty.
    const NudgeSetDefinition& defaultSet = nudgeSets.at(0);
    if (enabledSets.empty())
        return defaultSet;
    // With three enabled sets, the index must be 0, 1 or 2, so this relies on `Range` leaving out
    // its upper bound.
    return *enabledSets[Random::Shared().Range(0, static_cast<int>(enabledSets.size()))];
}

void NudgeNotificationProducer::ScheduleNudges() const {
    int index = 0;
    for (const NudgeNotificationDefinition& nudge : currentNudgeDefinitions) {
        // The position in the set goes into the id, which tells the nudges apart. The delay counts
        // from this moment: 24 means one day after the player leaves.
        LocalNotifications::Current().Schedule(
            {.id = NotificationProducerHelper::GetId(NotificationType::LoginNudge, index++),
             .title = nudge.title,
             .body = nudge.body,
             .deliveryTime = DateTime::UtcNow().AddHours(nudge.delayInHours),
             .largeIcon = nudge.icon});
    }
}

const Registration nudgeNotificationProducer([](TypeRegistry& types) { types.Add<NudgeNotificationProducer>(); });

} // namespace Pellory
