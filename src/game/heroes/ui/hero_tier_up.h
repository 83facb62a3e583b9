#pragma once

#include "observation/observation_set.h"
#include "runtime/value.h"

namespace Nuvo {
class AbstractWidgetPopulator;
}

namespace Pellory {

struct RazezeDetailData;
struct UserHero;

/// What every screen that raises a hero's tier shows and does. It is a member of the screen's populator.
class HeroTierUp {
public:
    HeroTierUp(AbstractWidgetPopulator& screen, const ValueDictionary& data) : screen(&screen), data(data) {}

    /// The next tier with its costs, and the tier-up that is running, which it keeps up to date until the screen hides.
    void Populate(const UserHero& hero, const RazezeDetailData& detail);
    void OnHidden() { ticks.Clear(); }

    static void Start(int heroType);
    /// Pays with resources for the time that is left.
    static void Finish(int heroType);
    /// Explains a cost. Takes the type, the id and the amount.
    static void ViewRequirement(const ValueList& cost);

private:
    void PopulateTimer(int heroType);

    AbstractWidgetPopulator* screen;
    ValueDictionary data;
    ObservationSet ticks;
};

} // namespace Pellory
