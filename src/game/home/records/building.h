#pragma once

#include "runtime/dictionary.h"
#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"

#include <optional>

namespace Pellory {

/// One level of a building. The costs are those of reaching it.
struct BuildingStats : SharedRecord {
    std::string name;
    std::string assetName;
    std::string descriptionText;
    std::string upgradeText;
    std::string destroyText;
    float costRes1 = 0;
    float costRes2 = 0;
    float costRes3 = 0;
    float costRes4 = 0;
    /// Amounts by item id.
    Dictionary<int, int64_t> costCounterUnit;
    /// Seconds, before attributes.
    int buildTime = 0;
    bool canDestroy = false;
    float destroyCostRes1 = 0;
    float destroyCostRes2 = 0;
    float destroyCostRes3 = 0;
    float destroyCostRes4 = 0;
    Dictionary<int, int> destroyCostCounterUnit;
    int destroyTime = 0;
    /// The requirement whose levels gate the building's.
    std::optional<int> levelRequirementId;
    /// The requirement that limits how many there are, and on which lands.
    std::optional<int> countRequirementId;
    Dictionary<std::string, float> attributes;

    static void Describe(Fields<BuildingStats>& fields);
};

NAMED_ENUM(BuildingType, NONE = 0, TOWNHALL = 1, RESOURCE = 2, RESEARCH = 3, TRAIN = 4, HEAL = 5, HERO = 7, CLAN = 8,
           ALLY = 9, DEFENCE = 10, ARTIFACT = 11, HOME = 100);

/// The catalogue record of what a land can hold. Any type but `HOME` makes the land a post for a hero.
struct Building : SharedRecord {
    using Type = BuildingType;

    int id = 0;
    std::string name;
    std::string description;
    Type type = Type::NONE;
    int sortType = 0;
    bool active = false;
    /// By level.
    Dictionary<int, Ref<BuildingStats>> stats;

    static void Describe(Fields<Building>& fields);
};

} // namespace Pellory
