/*
 * Fills the card of one hired hero, at once and again whenever that hero's record changes.
 */
#include "game/heroes/ui/hero_popup_populator.h"

#include "foundation/logging/logging.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/heroes/ui/hero_widget_data_factory.h"

namespace Pellory {

void HeroPopupPopulator::StartRuntimePopulating() {
    // Returning here also skips the subscription, so the card stays unfilled even if the hero is
    // hired later.
    if (!HeroStoreUtils::GetHiredHeroes().Contains(heroType))
        return Logging::LogError("You do not own this roomy!");
    CallNowAndOnChange(&HeroPopupPopulator::Refill, KeyIn(HeroStore::Instance().userHeroes, heroType));
}

void HeroPopupPopulator::Refill() {
    // If the hero is no longer hired, the card keeps its last data.
    if (const Ref<UserHero> hero = HeroStoreUtils::GetHiredHeroes().Get(heroType))
        Populate(*hero);
}

void HeroPopupPopulator::Populate(const UserHero& hero) {
    HeroWidgetDataFactory::PopulateHeroCardData(widgetData, hero);
}

} // namespace Pellory
