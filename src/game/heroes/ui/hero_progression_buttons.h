#pragma once

#include "game/heroes/model/user_hero_extension.h"
#include "runtime/value.h"

namespace Pellory {

/// Maps each type of progression to the name by which the guidance finds its button.
using HeroProgressionNavigationHintDictionary = Dictionary<UserHeroExtension::ProgressionType, std::string>;

/// Functions for the buttons that raise a hero's level, tier and rank. Several views have such buttons.
class HeroProgressionButtons {
public:
    /// The data for a `StateButton` of the view kit.
    static DictionaryRef PopulateButtonWidgetData(bool actionable, bool highlight = false);
    /// Whether the player is being guided to the button for `type`.
    static bool ShouldHighlightProgressionType(UserHeroExtension::ProgressionType type,
                                               const HeroProgressionNavigationHintDictionary& hints);
    /// Guides the player to the button for `type`. Does nothing if the player doesn't own the hero.
    static void AddNavigationHintForProgressionType(int heroType, UserHeroExtension::ProgressionType type,
                                                    const HeroProgressionNavigationHintDictionary& hints);
};

} // namespace Pellory
