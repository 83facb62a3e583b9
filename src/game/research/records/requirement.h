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
    /// What must hold before this level can be started; null when nothing must.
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
    /// Amounts by item id.
    Dictionary<int, int> costCounterUnit;
    /// In seconds, before boosts.
    int researchTime = 0;
    std::optional<int> requiredLandId;
    /// For a level that is granted for a limited time.
    std::optional<int> expiryDurationSeconds;

    static void Describe(Fields<RequirementLevel>& fields);
};

/// Something unlocked level by level: a research, a building's upgrades, a skill or a hidden flag.
struct Requirement : SharedRecord {
    /// The group of the conditions that ask for a level of one.
    static constexpr const char* PREREQUISITE_GROUP = "requirements";

    int id = 0;
    RequirementType type = RequirementType::NONE;
    int category = 0;
    int sortRank = 0;
    std::string name;
    std::string description;
    int maxLevel = 0;
    bool active = false;
    /// Its place in the research tree, counted from 1.
    int row = 0;
    int column = 0;
    /// Lines to its prerequisites turn just above it instead of just below them.
    bool lowHorizontal = false;
    /// Not shown as a reward.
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

    /// By type and number.
    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override { return CombineHashes(type, category); }
    int CompareTo(const RequirementCategory& other) const;

    static void Describe(Fields<RequirementCategory>& fields);
};

} // namespace Pellory
