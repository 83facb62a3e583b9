/*
 * Keeps one local notification per land in step with the constructions in CityStore. OnStoreSetup
 * subscribes to changes of userConstructions, and each change then schedules or clears the
 * notification of the land concerned.
 */
#include "game/home/model/building_construction_notification_producer.h"

#include "foundation/localization/localized_string.h"
#include "game/home/model/building_extension.h"
#include "game/home/records/building.h"

namespace Pellory {
namespace {

const LocalizedString TITLE = "Room Upgrade Ready";
const LocalizedString MESSAGE_FORMAT = "{0} level {1} is ready to complete!";
const LocalizedString DEFAULT_ROOM_NAME = "Room";
const TimeSpan minimumNotificationDelay = TimeSpan::FromSeconds(2);

std::string MessageFor(const Construction& construction) {
    const Ref<Building> building = ConstructionExtension::GetBuilding(construction);
    // A building missing from the tables, or one with an empty name, is called "Room". A Kitchen
    // at level 3 gives "Kitchen level 3 is ready to complete!".
    const std::string name = building && !building->name.empty() ? building->name : std::string(DEFAULT_ROOM_NAME);
    return Format(MESSAGE_FORMAT, name, construction.level);
}

} // namespace

void BuildingConstructionNotificationProducer::OnStoreSetup() {
    AbstractNotificationProducer::OnStoreSetup();
    observedStore->userConstructions.ObserveDiff(
        {this, &BuildingConstructionNotificationProducer::ProduceNotificationsForBuildingConstruction});
}

void BuildingConstructionNotificationProducer::ProduceNotificationsForBuildingConstruction(
    const Dictionary<int64_t, Ref<Construction>>& changes) {
    for (const int64_t landId : changes.Keys()) {
        // The id depends only on the type and the land, so the clearing branch finds the
        // notification that an earlier change scheduled.
        const int notificationId = GetId(NotificationType::ConstructionComplete, landId);
        // Only the keys of the changes are used. The store tells whether the construction still
        // exists.
        if (const Ref<Construction> construction = observedStore->userConstructions.Get(landId)) {
            ProduceNotificationWithServerTimestamp(notificationId, TITLE, MessageFor(*construction),
                                                   construction->completionDate, minimumNotificationDelay);
        } else {
            ClearNotification(notificationId);
        }
    }
}

} // namespace Pellory
