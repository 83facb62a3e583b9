#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

#include <optional>

namespace Pellory {

struct HeroLevelCurveItem : SharedRecord {
    int level = 0;
    /// The total experience at which the level begins.
    int64_t experienceRequired = 0;
    bool active = false;

    static void Describe(Fields<HeroLevelCurveItem>& fields);
};

/// The two levels between which a total amount of experience lies.
struct HeroLevelRange {
    int upperId = 0;
    Ref<HeroLevelCurveItem> upperLevel;
    int lowerId = 0;
    Ref<HeroLevelCurveItem> lowerLevel;

    static HeroLevelRange Empty() { return {}; }
    bool operator==(const HeroLevelRange&) const = default;
};

struct HeroLevelCurve : SharedRecord {
    int levelCurveId = 0;
    std::optional<Dictionary<int, Ref<HeroLevelCurveItem>>> levels;

    /// Returns the two levels between which the experience lies. The range is empty if the experience is enough for the
    /// highest level.
    HeroLevelRange GetLevelRangeForExperience(int64_t experience) const;

    /// Stores the levels that are active in `update`, and removes those that are inactive there.
    void ApplyPartialUpdate(const Ref<HeroLevelCurve>& update);

    static void Describe(Fields<HeroLevelCurve>& fields);
};

/// One stat of a hero type. The attribute curve `statCurveId` contains its value at each level.
struct HeroLevelStat : SharedRecord {
    int heroType = 0;
    int statCurveId = 0;
    std::string stat;
    /// The attribute group that modifies the stat, or empty.
    std::string bonusAttributeGroup;

    /// Returns the value of the stat at this level. If the curve lacks the level, logs an error and returns 0.
    int GetValueForLevel(int level) const;

    static void Describe(Fields<HeroLevelStat>& fields);
};

} // namespace Pellory
