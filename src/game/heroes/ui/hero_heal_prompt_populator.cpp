#include "game/heroes/ui/hero_heal_prompt_populator.h"

#include "game/common/pellory_view_constants.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void HeroHealPromptPopulator::ViewHeal() {
    DismissView();
    ViewManager& views = ViewManager::Instance();
    views.DismissAllViewsInLayer(PelloryViewConstants::LayerModal());
    views.PresentView(healViewPair, {heroType});
}

void HeroHealPromptPopulator::Describe(Fields<HeroHealPromptPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("healView", &HeroHealPromptPopulator::healViewPair);
}

} // namespace Pellory
