/*
 * Fills the widget data with a hero's preview and biography, using the hero type and the flag that
 * `RuntimeSetup` has read from the arguments before.
 */
#include "game/heroes/ui/razeze_bio_populator.h"

#include "engine/data/type_registry.h"
#include "game/heroes/ui/hero_widget_data_factory.h"

namespace Pellory {

void RazezeBioPopulator::StartRuntimePopulating() {
    HeroWidgetDataFactory::PopulateHeroPreviewData(widgetData, heroType, isPveHero);
    widgetData["bio_text"] = HeroWidgetDataFactory::PopulateBioText(heroType, isPveHero);
    SetDirty();
}

const Registration razezeBioPopulator([](TypeRegistry& types) { types.Add<RazezeBioPopulator>(); });

} // namespace Pellory
