#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/hash_set.h"
#include "runtime/value.h"

namespace Nuvo {
struct PrerequisiteSet;
}

namespace Pellory {

struct Reward;

NAMED_ENUM(RequirementType, NONE, HIDDEN, RESEARCH, BUILDING, SKILL);

/// Category numbers of the research tree. The categories themselves come from the tables.
enum class ResearchCategories { COMBAT = 1, RESOURCES, BUILDINGS };

struct RequirementLevel : SharedRecord {
    /// The prerequisites that must be met before this level can be started. Null if there are none.
    Ref<PrerequisiteSet> prerequisites;
    std::string description;
    /// The attributes that are granted while the player holds this level.
    Dictionary<std::string, float> attributes;
    HashSet<std::string> importantAttributes;
    std::vector<Ref<Reward>> rewards;
    int costRes1 = 0;
    int costRes2 = 0;
    int costRes3 = 0;
    int costRes4 = 0;
    /// The items that the level costs. Maps their ids to amounts.
    Dictionary<int, int> costCounterUnit;
    /// In seconds, before boosts shorten it.
    int researchTime = 0;
    std::optional<int> requiredLandId;
    /// How many seconds the level lasts, if it is granted for a limited time.
    std::optional<int> expiryDurationSeconds;

    static void Describe(Fields<RequirementLevel>& fields);
};

/// Something that the player has at a certain level: a research, a building's upgrades, a skill, or (with the type
/// `HIDDEN`) a flag or a perk.
struct Requirement : SharedRecord {
    /// The prerequisite group for conditions on the level of a requirement.
    static constexpr const char* PREREQUISITE_GROUP = "requirements";

    int id = 0;
    RequirementType type = RequirementType::NONE;
    int category = 0;
    int sortRank = 0;
    std::string name;
    std::string description;
    int maxLevel = 0;
    bool active = false;
    /// The position in the research tree. Rows and columns are counted from 1.
    int row = 0;
    int column = 0;
    /// In the research tree, lines lead from this research up to its prerequisites. The horizontal part of a line is
    /// just above this research if `lowHorizontal` is true, and otherwise just below the prerequisite.
    bool lowHorizontal = false;
    /// Hides the requirement from lists of rewards, and from the message about unmet prerequisites.
    bool invisible = false;
    SharedDictionary widgetData;
    Dictionary<int, Ref<RequirementLevel>> levels;

    static void Describe(Fields<Requirement>& fields);
};

struct RequirementCategory : SharedRecord {
    RequirementType type = RequirementType::NONE;
    int category = 0;
    int sortRank = 0;
    std::string name;
    std::string description;
    bool active = false;
    Ref<PrerequisiteSet> prerequisites;
    int unfoldingLevel = 0;
    SharedDictionary widgetData;

    /// Compares the type and the category number.
    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override { return CombineHashes(type, category); }
    int CompareTo(const RequirementCategory& other) const;

    static void Describe(Fields<RequirementCategory>& fields);
};

} // namespace Pellory
