#pragma once

#include "runtime/value.h"

namespace Pellory {

struct UserHero;
struct UserLandState;

/// Creates the widget data about a land and the hero who lives there.
class LandWidgetDataFactory {
public:
    static void PopulateLandData(const DictionaryRef& data, const UserLandState& land);
    /// Sets the data about the land and `hero`. If `hero` is null and the land has a bedroom, uses the hero who lives
    /// there.
    static void PopulateHeroLandData(const DictionaryRef& data, const UserLandState& land, Ref<UserHero> hero);

    /// Returns the hero who lives on the land, or null.
    static Ref<UserHero> GetResident(const UserLandState& land);
};

} // namespace Pellory
