#pragma once

#include "runtime/value.h"

namespace Pellory {

struct UserHero;
struct UserLandState;

/// The keys that show a land, and who lives on it.
class LandWidgetDataFactory {
public:
    static void PopulateLandData(const ValueDictionary& data, const UserLandState& land);
    /// Without a hero, it shows the resident of a bedroom.
    static void PopulateHeroLandData(const ValueDictionary& data, const UserLandState& land, Ref<UserHero> hero);

    /// Null for an empty post.
    static Ref<UserHero> GetResident(const UserLandState& land);
};

} // namespace Pellory
