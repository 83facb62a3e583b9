#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

// An attribute is a named stat that a source carries. An attribute group is the name that callers
// query: a set of rules saying which attributes count towards it, and how.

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

/// How an attribute is shown.
struct AttributeRenderOptions : SharedRecord {
    std::string name;
    std::string category;
    int sortOrder = 0;
    std::string iconName;
    AttributeDisplayRule displayRule = AttributeDisplayRule::DisplayInt;
    /// 0 means 1.
    float displayScalar = 0;
    std::string description;

    std::string ToString() const override;
    static void Describe(Fields<AttributeRenderOptions>& fields);
};

/// The definition of one attribute.
struct AttributeView : SharedRecord {
    std::string name;
    /// Applies to the rules that have no context of their own.
    std::optional<ValueDictionary> context;
    Ref<AttributeRenderOptions> style;
    /// An unlock merges by maximum instead of by sum.
    bool isUnlock = false;

    std::string ToString() const override;
    static void Describe(Fields<AttributeView>& fields);
};

NAMED_ENUM(AttributeMathType, ADDITION, BONUS, BOOST);

/// One rule of the attribute group `name`.
struct AttributeGroup : SharedRecord {
    /// An addition is added to the value; a bonus multiplies and a boost divides it, both in basis points.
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
