#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

// An attribute is a named value, such as a speed bonus, that a source grants to the player. Code does not read
// attributes directly, but queries an attribute group: a set of rules that say which attributes count, and how.

namespace Pellory {

NAMED_ENUM(AttributeDisplayRule,
           DisplayInt,
           DisplayPercent,
           DisplayDecimal,
           DisplayNothing,
           DisplayTime,
           DisplayRate,
           DisplayRateMinutes,
           DisplayRateHours,
           DisplayUnscaledDecimal,
           DisplayUnlock,
           DisplayPercentSigned);

struct AttributeRenderOptions : SharedRecord {
    std::string name;
    std::string category;
    int sortOrder = 0;
    std::string iconName;
    AttributeDisplayRule displayRule = AttributeDisplayRule::DisplayInt;
    /// The displayed value is multiplied by this. 0 means 1.
    float displayScalar = 0;
    std::string description;

    std::string ToString() const override;
    static void Describe(Fields<AttributeRenderOptions>& fields);
};

/// The definition of one attribute.
struct AttributeView : SharedRecord {
    std::string name;
    /// The attribute counts only in queries with this context. Rules that have a context of their own ignore it.
    std::optional<ValueDictionary> context;
    Ref<AttributeRenderOptions> style;
    /// Whether the attribute unlocks something. If several sources grant such an attribute, the greatest amount counts
    /// instead of the sum.
    bool isUnlock = false;

    std::string ToString() const override;
    static void Describe(Fields<AttributeView>& fields);
};

NAMED_ENUM(AttributeMathType, ADDITION, BONUS, BOOST);

/// One rule of the attribute group `name`.
struct AttributeGroup : SharedRecord {
    /// An addition is added to the value. A bonus multiplies the value and a boost divides it. Both are in basis
    /// points: an amount of 2,000 means a factor or divisor of 1.2.
    using MathType = AttributeMathType;

    std::string name;
    std::string attributeName;
    MathType mathType = MathType::ADDITION;
    std::optional<int> summationGroup;
    std::optional<int> multiplicationGroup;
    std::optional<ValueDictionary> context;
    bool active = false;

    static void Describe(Fields<AttributeGroup>& fields);
};

/// An attribute's amount at each level.
struct AttributeCurve : SharedRecord {
    int curveId = 0;
    Dictionary<int, float> levels;

    static void Describe(Fields<AttributeCurve>& fields);
};

} // namespace Pellory
