#pragma once

#include "game/heroes/ui/hero_popup_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Suggests to heal a hero, and leads there.
class HeroHealPromptPopulator final : public HeroPopupPopulator {
public:
    static void Describe(Fields<HeroHealPromptPopulator>& fields);

protected:
    void RuntimeInitialize() override { AddCallback("view_heal_btn", &HeroHealPromptPopulator::ViewHeal); }

private:
    void ViewHeal();

    ViewLayerPair healViewPair;
};

} // namespace Pellory
