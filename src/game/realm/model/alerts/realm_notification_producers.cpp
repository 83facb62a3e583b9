/*
 * Turns changes of marches and gathering activities into notifications set for the time at which
 * they end. The base class calls `TrySchedule` for each changed key that still has an object, and
 * clears the notification under that id if the result is false. An override must therefore return
 * true only after it has produced a notification. The text is put together at that moment, so a
 * later change of the hero or the target shows only when the march appears in a diff again.
 */
#include "game/realm/model/alerts/realm_notification_producers.h"

#include "foundation/localization/localized_string.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/realm/model/marches/march_extension.h"

namespace Pellory {
namespace {

const LocalizedString ARRIVAL_TITLE("Razeze has arrived");
const LocalizedString RETURNING_MESSAGE_FORMAT("{0} has returned home, come see how they are doing.");
const LocalizedString ARRIVING_MESSAGE_FORMAT("{0} has reached {1}, come check in on them!");
const LocalizedString DEFAULT_RAZEZE_NAME("Your Razeze");
const LocalizedString DEFAULT_DESTINATION_NAME("Destination");
const LocalizedString GATHERING_TITLE("Side Hustle Completed");
const LocalizedString GATHERING_MESSAGE("Your Razeze has finished their side hustle!");
constexpr TimeSpan minimumDelay = TimeSpan::FromTicks(2 * TimeSpan::ticksPerSecond);

// Falls back separately for each missing part. A march without a primary hero to a target without
// a name gives "Your Razeze has reached Destination, come check in on them!".
std::string MessageFor(const March& march) {
    const Ref<Hero> hero = MarchExtension::GetPrimaryHero(march);
    std::string name = hero ? HeroExtension::GetName(*hero) : "";
    if (name.empty())
        name = DEFAULT_RAZEZE_NAME.ToString();
    // Tested before the target's name is read, because the message for a return has only one
    // placeholder.
    if (MarchExtension::TargetingMyCity(march))
        return Format(RETURNING_MESSAGE_FORMAT, name);
    const std::string target = march.TargetName();
    return Format(ARRIVING_MESSAGE_FORMAT, name, target.empty() ? DEFAULT_DESTINATION_NAME.ToString() : target);
}

} // namespace

bool MarchArrivalNotificationProducer::TrySchedule(int id, const March& march) const {
    if (MarchExtension::HasArrivedAtDestination(march))
        return false;
    ProduceNotificationWithServerTimestamp(id, ARRIVAL_TITLE, MessageFor(march), march.arrivalTime, minimumDelay);
    return true;
}

bool ResourceGatheringNotificationProducer::TrySchedule(int id, const Activity& activity) const {
    if (activity.GetActivityType() != ActivityType::RESOURCE_GATHERING || !activity.endTime || activity.IsEnded())
        return false;
    // The dereference relies on the check of `endTime` above.
    ProduceNotificationWithServerTimestamp(id, GATHERING_TITLE, GATHERING_MESSAGE, *activity.endTime, minimumDelay);
    return true;
}

} // namespace Pellory
