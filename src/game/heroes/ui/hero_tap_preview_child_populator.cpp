/*
 * Shows the card of one hero in a bubble with a button for details and one to confirm the choice.
 * The arguments supply the hero, the texts and the state of the confirm button, and the
 * confirmation goes back to the opener through a callback.
 */
#include "game/heroes/ui/hero_tap_preview_child_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/heroes/records/user_hero.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void HeroTapPreviewChildPopulator::RuntimeInitialize() {
    AddCallback("view_detail_btn",
                [this] { ViewPresentorUtility::DismissAndPresent(razezeDetailListViewPair, {userHero->heroType}); });
    // Reads the members at the tap, not at registration. The bubble doesn't close itself here, so
    // that is up to the callback.
    AddCallback("confirm_select_btn", [this] { confirmCallback.InvokeIfSet(index, userHero); });
}

void HeroTapPreviewChildPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, index, userHero, confirmTitle, confirmCallback, confirmDisabled, badgePredicate);
}

void HeroTapPreviewChildPopulator::StartRuntimePopulating() {
    HeroWidgetDataFactory::PopulateHeroCardData(widgetData, *userHero);
    // Set after the card data, so that this value wins if the factory writes the same key.
    widgetData["disabled"] = confirmDisabled;
    widgetData["confirm_select_disabled"] = confirmDisabled;
    widgetData["confirm_select_title"] = confirmTitle;
    // Without a predicate, there is no badge.
    widgetData["show_badge"] = badgePredicate && badgePredicate(userHero);
    SetDirty();
}

void HeroTapPreviewChildPopulator::Describe(Fields<HeroTapPreviewChildPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("detailView", &HeroTapPreviewChildPopulator::razezeDetailListViewPair);
}

const Registration heroTapPreviewChildPopulator([](TypeRegistry& types) { types.Add<HeroTapPreviewChildPopulator>(); });

} // namespace Pellory
