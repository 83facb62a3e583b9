/*
 * Turns changes in the hero store into toasts. `StartProducing` subscribes to the healing timers,
 * the tier timers and the heroes, and each handler receives the previous values of the changed
 * entries. The handlers compare these with what the store holds now, so the store has to be up to
 * date when they run. An ended timer is recognized by its absence from the store, and a level-up
 * or move by a difference between two records of a hero.
 */
#include "game/heroes/ui/hero_toast_producer.h"

#include "foundation/localization/localized_string.h"
#include "foundation/logging/logging.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/records/user_hero.h"

namespace Pellory {
namespace {

// The literal that a caller passes becomes a `LocalizedString`, so it is the pattern with its
// placeholders that gets localized. The arguments are filled in afterwards.
template <class... Args>
void ShowToast(ToastType type, const LocalizedString& message, const Args&... arguments) {
    PelloryToastManager::Instance().ShowToastToPlayer(type, Format(message, arguments...));
}

/// Returns the current tiers of the heroes whose healing or tier-up has just ended.
template <class Timers>
std::vector<Ref<HeroTier>> TiersAfterEndedTimers(const Timers& timers, const typename Timers::Map& changes) {
    std::vector<Ref<HeroTier>> tiers;
    for (const auto& [heroType, previousTimer] : changes) {
        // Without a previous timer, the timer has just started. If the store still has the key,
        // the timer was replaced or updated. What remains are timers that existed before and are
        // gone now.
        if (!previousTimer || timers.Contains(heroType))
            continue;
        // The timers are keyed by 64-bit hero types, but the heroes by `int`.
        const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(static_cast<int>(heroType));
        if (const Ref<HeroTier> tier = hero ? UserHeroExtension::GetHeroTier(*hero) : nullptr)
            tiers.push_back(tier);
        else
            Logging::LogError("HeroTier does not exist for user hero {0}", heroType);
    }
    return tiers;
}

// Passes the name and level next to the finished message, so that the toast can use them
// separately.
void ShowLevelUpToast(const UserHero& hero) {
    const std::string name = UserHeroExtension::GetName(hero);
    const std::string message = Format(LocalizedString("{0} upgraded to level {1}"), name, hero.level);
    PelloryToastManager::Instance().Enqueue(ToastType::HeroLeveledUp,
                                            {{"message", message}, {"name", name}, {"level", hero.level}});
}

// Expects that the post has changed. A hero without a post now has moved out. Otherwise `hadRoom`
// separates a change from post 2 to post 5, which is a swap, from a first post, which is a move
// in.
void ShowMoveToast(const UserHero& hero, bool hadRoom) {
    const std::string name = UserHeroExtension::GetName(hero);
    if (!hero.postId)
        ShowToast(ToastType::HeroEvicted, "{0} moved out.", name);
    else if (hadRoom)
        ShowToast(ToastType::HeroSwappedRoom, "{0} swapped rooms.", name);
    else
        ShowToast(ToastType::HeroMovedIn, "{0} moved in.", name);
}

} // namespace

void HeroToastProducer::StartProducing() {
    HeroStore& store = HeroStore::Instance();
    observations.ObserveDiff(store.heroHealingTimers, {this, &HeroToastProducer::ProduceToastForHeroHealing});
    observations.ObserveDiff(store.heroTierTimers, {this, &HeroToastProducer::ProduceToastForHeroTierUp});
    observations.ObserveDiff(store.userHeroes, {this, &HeroToastProducer::ProduceToastForHeroUpdates});
}

void HeroToastProducer::ProduceToastForHeroHealing(const Dictionary<int64_t, Ref<HeroHealingTimer>>& changes) {
    for (const Ref<HeroTier>& tier : TiersAfterEndedTimers(HeroStore::Instance().heroHealingTimers, changes))
        ShowToast(ToastType::HeroHealingComplete, "{0} is fully recovered.", tier->name);
}

// The tier is read after the timer has ended, so the toast names the tier that the hero has in the
// store at that time, together with that tier's name.
void HeroToastProducer::ProduceToastForHeroTierUp(const Dictionary<int64_t, Ref<HeroTierTimer>>& changes) {
    for (const Ref<HeroTier>& tier : TiersAfterEndedTimers(HeroStore::Instance().heroTierTimers, changes))
        ShowToast(ToastType::HeroTieredUp, "{0} promoted to tier {1}", tier->name, tier->heroTier);
}

// Entries that were just added or removed have no two records to compare and are skipped. One
// change can produce both a level-up toast and a move toast. A rise from level 4 to 6 gives a
// single toast, for level 6.
void HeroToastProducer::ProduceToastForHeroUpdates(const Dictionary<int, Ref<UserHero>>& changes) {
    for (const auto& [heroType, previous] : changes) {
        const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(heroType);
        if (!previous || !hero)
            continue;
        // Shows no level-up for a hero whom the player has just got, although the hero's level may have risen, too.
        if (previous->active && hero->level > previous->level)
            ShowLevelUpToast(*hero);
        const bool hadRoom = previous->postId.has_value();
        // Compares optionals, so gaining or losing a post counts as a change, just like switching
        // between two posts.
        if (hero->postId != previous->postId)
            ShowMoveToast(*hero, hadRoom);
    }
}

} // namespace Pellory
