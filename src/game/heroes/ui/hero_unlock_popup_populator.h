#pragma once

#include "foundation/localization/localized_string.h"
#include "game/heroes/ui/hero_popup_populator.h"

namespace Pellory {

/// Introduces a hero whom the player has just got. A button takes the player to the bedrooms.
class HeroUnlockPopupPopulator final : public HeroPopupPopulator {
public:
    static void Describe(Fields<HeroUnlockPopupPopulator>& fields);

protected:
    void RuntimeInitialize() override { AddCallback("view_home_btn", &HeroUnlockPopupPopulator::ViewHome); }
    void Populate(const UserHero& hero) override;

private:
    void ViewHome();

    /// `{0}` is the hero's name.
    LocalizedString titleFormat;
};

} // namespace Pellory
