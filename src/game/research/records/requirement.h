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
    /// Must be met before this level can be started. Null if there are none.
    Ref<PrerequisiteSet> prerequisites;
    std::string description;
    /// Granted while the player holds this level.
    Dictionary<std::string, float> attributes;
    HashSet<std::string> importantAttributes;
    std::vector<Ref<Reward>> rewards;
    int costRes1 = 0;
    int costRes2 = 0;
    int costRes3 = 0;
    int costRes4 = 0;
    /// Maps the ids of the items that the level costs to amounts.
    Dictionary<int, int> costCounterUnit;
    /// In seconds, before boosts.
    int researchTime = 0;
    std::optional<int> requiredLandId;
    /// How many seconds the level lasts, if it is granted for a limited time.
    std::optional<int> expiryDurationSeconds;

    static void Describe(Fields<RequirementLevel>& fields);
};

/// Something unlocked level by level: a research, a building's upgrades, a skill or a hidden flag.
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
    /// In the research tree, the line to a prerequisite has a horizontal part. If this is set, that part is just above
    /// this research. Otherwise, it is just below the prerequisite.
    bool lowHorizontal = false;
    /// Whether the requirement is not shown as a reward.
    bool invisible = false;
    ValueDictionary widgetData;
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
    ValueDictionary widgetData;

    /// Compares the type and the category number.
    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override { return CombineHashes(type, category); }
    int CompareTo(const RequirementCategory& other) const;

    static void Describe(Fields<RequirementCategory>& fields);
};

} // namespace Pellory
