#pragma once

#include "runtime/dictionary.h"
#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"

#include <optional>

namespace Pellory {

/// One level of a building. The costs are those of the upgrade to this level.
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
    /// Maps item ids to amounts.
    Dictionary<int, int64_t> costCounterUnit;
    /// In seconds, before attributes are applied.
    int buildTime = 0;
    bool canDestroy = false;
    float destroyCostRes1 = 0;
    float destroyCostRes2 = 0;
    float destroyCostRes3 = 0;
    float destroyCostRes4 = 0;
    Dictionary<int, int> destroyCostCounterUnit;
    int destroyTime = 0;
    /// The id of the requirement with the prerequisites for the building's levels. To build level 3, for example, the
    /// player must meet the prerequisites of the requirement's level 3.
    std::optional<int> levelRequirementId;
    /// The requirement that limits how many buildings of this kind the player can have, and on which lands.
    std::optional<int> countRequirementId;
    Dictionary<std::string, float> attributes;

    static void Describe(Fields<BuildingStats>& fields);
};

NAMED_ENUM(BuildingType, NONE = 0, TOWNHALL = 1, RESOURCE = 2, RESEARCH = 3, TRAIN = 4, HEAL = 5, HERO = 7, CLAN = 8,
           ALLY = 9, DEFENCE = 10, ARTIFACT = 11, HOME = 100);

/// A kind of room, as the tables define it. The code calls it a building. A hero can live there unless `type` is
/// `HOME`.
struct Building : SharedRecord {
    using Type = BuildingType;

    int id = 0;
    std::string name;
    std::string description;
    Type type = Type::NONE;
    int sortType = 0;
    bool active = false;
    /// The keys are the levels.
    Dictionary<int, Ref<BuildingStats>> stats;

    static void Describe(Fields<Building>& fields);
};

} // namespace Pellory
