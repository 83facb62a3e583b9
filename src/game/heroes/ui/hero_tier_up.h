#pragma once

#include "observation/observation_set.h"
#include "runtime/value.h"

namespace Nuvo {
class AbstractWidgetPopulator;
}

namespace Pellory {

struct RazezeDetailData;
struct UserHero;

/// The data and actions that all views for raising a hero's tier share. The populator of each of these views has a
/// `HeroTierUp` as a member.
class HeroTierUp {
public:
    HeroTierUp(AbstractWidgetPopulator& screen, const DictionaryRef& data) : screen(&screen), data(data) {}

    /// Fills the data with the next tier, its costs and the running tier-up. The remaining time is updated until
    /// `OnHidden`.
    void Populate(const UserHero& hero, const RazezeDetailData& detailData);
    void OnHidden() { ticks.Clear(); }

    static void Start(int heroType);
    /// Finishes the running tier-up immediately. The player pays for the remaining time with resources.
    static void BuySpeedup(int heroType);
    /// Opens a popup that explains a cost. `cost` contains the type, the id and the amount.
    static void ViewRequirement(const ListRef& cost);

private:
    void PopulateTimer(int heroType);

    AbstractWidgetPopulator* screen;
    DictionaryRef data;
    ObservationSet ticks;
};

} // namespace Pellory
