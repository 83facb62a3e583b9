#include "game/realm/model/alerts/realm_notification_producers.h"

#include "foundation/localization/localized_string.h"
#include "game/heroes/records/hero.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_store.h"

namespace Pellory {
namespace {

const LocalizedString ARRIVAL_TITLE("Razeze has arrived");
const LocalizedString RETURNING_MESSAGE_FORMAT("{0} has returned home, come see how they are doing.");
const LocalizedString ARRIVING_MESSAGE_FORMAT("{0} has reached {1}, come check in on them!");
const LocalizedString DEFAULT_RAZEZE_NAME("Your Razeze");
const LocalizedString DEFAULT_DESTINATION_NAME("Destination");
const LocalizedString GATHERING_TITLE("Side Hustle Completed");
const LocalizedString GATHERING_MESSAGE("Your Razeze has finished their side hustle!");
constexpr TimeSpan minimumNotificationTime = TimeSpan::FromTicks(2 * TimeSpan::ticksPerSecond);

std::string MessageFor(const March& march) {
    const Ref<Hero> hero = MarchExtension::GetPrimaryHero(march);
    const std::string name = hero && !hero->name.empty() ? hero->name : DEFAULT_RAZEZE_NAME.ToString();
    if (MarchExtension::TargetingMyCity(march))
        return Format(RETURNING_MESSAGE_FORMAT, name);
    const std::string target = march.TargetName();
    return Format(ARRIVING_MESSAGE_FORMAT, name, target.empty() ? DEFAULT_DESTINATION_NAME.ToString() : target);
}

} // namespace

void MarchArrivalNotificationProducer::OnStoreSetup() {
    AbstractNotificationProducer::OnStoreSetup();
    observedStore->userMarches.ObserveDiff(
        {this, &MarchArrivalNotificationProducer::ProduceNotificationsForMarchArrival});
}

void MarchArrivalNotificationProducer::OnStoreTeardown() {
    observedStore->userMarches.RemoveDiffObservation(
        {this, &MarchArrivalNotificationProducer::ProduceNotificationsForMarchArrival});
}

void MarchArrivalNotificationProducer::ProduceNotificationsForMarchArrival(
    const Dictionary<RealmKey, Ref<March>>& diff) {
    // A pause empties the store, just when the notifications are needed.
    if (observedStore->Paused())
        return;
    for (const auto& [key, before] : diff) {
        const int id = GetId(NotificationType::MarchArrived, key);
        const Ref<March> march = observedStore->userMarches.Get(key);
        if (march && !MarchExtension::HasArrivedAtDestination(*march))
            ProduceNotificationWithServerTimestamp(id, ARRIVAL_TITLE, MessageFor(*march), march->arrivalTime,
                                                   minimumNotificationTime);
        else
            ClearNotification(id);
    }
}

void ResourceGatheringNotificationProducer::OnStoreSetup() {
    AbstractNotificationProducer::OnStoreSetup();
    observedStore->userActivities.ObserveDiff(
        {this, &ResourceGatheringNotificationProducer::ProduceNotificationsForFinishedGathering});
}

void ResourceGatheringNotificationProducer::OnStoreTeardown() {
    observedStore->userActivities.RemoveDiffObservation(
        {this, &ResourceGatheringNotificationProducer::ProduceNotificationsForFinishedGathering});
}

void ResourceGatheringNotificationProducer::ProduceNotificationsForFinishedGathering(
    const Dictionary<RealmKey, Ref<Activity>>& diff) {
    if (observedStore->Paused())
        return;
    for (const auto& [key, before] : diff) {
        if (key.objectType != static_cast<int>(ActivityType::RESOURCE_GATHERING))
            continue;
        const int id = GetId(NotificationType::ResourceGatheringComplete, key);
        const Ref<Activity> gathering = observedStore->userActivities.Get(key);
        if (gathering && gathering->endTime && !gathering->IsEnded())
            ProduceNotificationWithServerTimestamp(id, GATHERING_TITLE, GATHERING_MESSAGE, *gathering->endTime,
                                                   minimumNotificationTime);
        else
            ClearNotification(id);
    }
}

} // namespace Pellory
