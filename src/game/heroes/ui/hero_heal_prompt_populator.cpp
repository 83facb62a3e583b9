/*
 * Adds a button to the hero popup that replaces the popup with the healing view. The base class
 * reads `heroType` from the arguments and fills the card.
 */
#include "engine/data/type_registry.h"
#include "game/common/pellory_view_constants.h"
#include "game/heroes/ui/hero_popup_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Suggests healing a hero, and opens the healing view if the player agrees.
class HeroHealPromptPopulator final : public HeroPopupPopulator {
public:
    static void Describe(Fields<HeroHealPromptPopulator>& fields);

protected:
    void RuntimeInitialize() override { AddCallback("view_heal_btn", &HeroHealPromptPopulator::ViewHeal); }

private:
    void ViewHeal();

    ViewLayerPair healViewPair;
};

} // namespace

void HeroHealPromptPopulator::ViewHeal() {
    DismissView();
    ViewManager& views = ViewManager::Instance();
    // Must come before `PresentView`. In the opposite order, a healing view that belongs to the
    // modal layer would be dismissed too.
    views.DismissAllViewsInLayer(PelloryViewConstants::LayerModal());
    views.PresentView(healViewPair, {heroType});
}

void HeroHealPromptPopulator::Describe(Fields<HeroHealPromptPopulator>& fields) {
    // `HeroPopupPopulator` describes no fields of its own, so this continues directly from
    // `ViewWidgetPopulator`.
    fields.Inherit<ViewWidgetPopulator>().Add("healView", &HeroHealPromptPopulator::healViewPair);
}

const Registration heroHealPromptPopulator([](TypeRegistry& types) { types.Add<HeroHealPromptPopulator>(); });

} // namespace Pellory
