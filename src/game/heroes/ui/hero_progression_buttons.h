#pragma once

#include "game/heroes/model/user_hero_extension.h"
#include "runtime/value.h"

namespace Pellory {

/// The navigation link of the button for each way of improving a hero.
using HeroProgressionNavigationHintDictionary = Dictionary<UserHeroExtension::ProgressionType, std::string>;

/// The buttons that raise a hero's level, tier and rank, wherever they stand.
class HeroProgressionButtons {
public:
    /// For a `StateButton`.
    static ValueDictionary PopulateButtonWidgetData(bool actionable, bool highlight = false);
    /// Whether the player is being guided to that button.
    static bool ShouldHighlightProgressionType(UserHeroExtension::ProgressionType type,
                                               const HeroProgressionNavigationHintDictionary& hints);
    /// Guides the player to that button of a hired hero.
    static void AddNavigationHintForProgressionType(int heroType, UserHeroExtension::ProgressionType type,
                                                    const HeroProgressionNavigationHintDictionary& hints);
};

} // namespace Pellory
