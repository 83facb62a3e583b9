/*
 * Keeps one scheduled notification per healing timer in step with the store. Once `OnStoreSetup`
 * has registered the observer, changes to the timers arrive as a diff, and each affected hero's
 * notification is either scheduled or cleared.
 */
#include "game/heroes/model/hero_healing_notification_producer.h"

#include "foundation/localization/localized_string.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/user_hero_extension.h"

namespace Pellory {
namespace {

const LocalizedString TITLE("Razeze Recovered!");
const LocalizedString MESSAGE_FORMAT("{0} is fully recovered.");
const LocalizedString DEFAULT_HERO_NAME("Your Razeze");

std::string MessageFor(const Ref<UserHero>& hero) {
    // A missing record and an empty name are treated alike: the message then uses the default
    // name.
    const std::string name = hero ? UserHeroExtension::GetName(*hero) : "";
    return Format(MESSAGE_FORMAT, name.empty() ? DEFAULT_HERO_NAME.ToString() : name);
}

} // namespace

void HeroHealingNotificationProducer::OnStoreSetup() {
    AbstractNotificationProducer::OnStoreSetup();
    observedStore->heroHealingTimers.ObserveDiff(
        {this, &HeroHealingNotificationProducer::ProduceNotificationsForHeroHealing});
}

void HeroHealingNotificationProducer::ProduceNotificationsForHeroHealing(
    const Dictionary<int64_t, Ref<HeroHealingTimer>>& diff) {
    for (const int64_t heroType : diff.Keys()) {
        // The id depends only on the notification type and the hero type, so clearing uses the
        // same id as scheduling did.
        const int notificationId = GetId(NotificationType::HeroHealingComplete, heroType);
        // The diff only tells which heroes changed. Whether a timer exists now is read from the
        // store.
        if (const Ref<HeroHealingTimer> timer = observedStore->heroHealingTimers.Get(heroType))
            ProduceNotificationWithServerTimestamp(notificationId, TITLE,
                                                   MessageFor(observedStore->userHeroes.Get(timer->heroType)),
                                                   timer->completionDate);
        else
            ClearNotification(notificationId);
    }
}

} // namespace Pellory
