/*
 * Adds a title with the hero's name and a tagline to the data of the general hero popup, and leads
 * the player to the heroes' rooms on request.
 */
#include "game/heroes/ui/hero_unlock_popup_populator.h"

#include "engine/data/type_registry.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/home/ui/ui_home_service.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

// The base class fills the common values first, and the two keys of this popup are added to them.
void HeroUnlockPopupPopulator::Populate(const UserHero& hero) {
    HeroPopupPopulator::Populate(hero);
    widgetData["roomy_unlock_title"] = Format(titleFormat, UserHeroExtension::GetName(hero));
    widgetData["roomy_unlock_description"] = UserHeroExtension::GetTagline(hero);
}

void HeroUnlockPopupPopulator::ViewHome() {
    // Closes the views above the "default" layer before navigating, so that this popup and others
    // don't cover the destination.
    ViewManager::Instance().DismissAllViewsAboveLayer("default");
    UIHomeService::GoToRazezeLayer();
}

void HeroUnlockPopupPopulator::Describe(Fields<HeroUnlockPopupPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("title", &HeroUnlockPopupPopulator::titleFormat);
}

const Registration heroUnlockPopupPopulator([](TypeRegistry& types) { types.Add<HeroUnlockPopupPopulator>(); });

} // namespace Pellory
