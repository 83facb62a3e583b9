#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

// An attribute is a named value, such as a speed bonus, that a source grants to the player. Most code does not read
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
    /// The displayed value is the attribute's value divided by this number. 0 means 1.
    float displayScalar = 0;
    std::string description;

    std::string ToString() const override;
    static void Describe(Fields<AttributeRenderOptions>& fields);
};

/// The definition of one attribute.
struct AttributeView : SharedRecord {
    std::string name;
    /// Limits the attribute to certain things, such as one room: it counts only if the code looks it up for a matching
    /// context. A rule in an `AttributeGroup` can have its own context, which then replaces this one.
    std::optional<SharedDictionary> context;
    Ref<AttributeRenderOptions> style;
    /// Whether the attribute unlocks something. The values of such an attribute aren't added up: if several researches
    /// raise it, only the greatest value counts. The same is true for other kinds of sources.
    bool isUnlock = false;

    std::string ToString() const override;
    static void Describe(Fields<AttributeView>& fields);
};

NAMED_ENUM(AttributeMathType, ADDITION, BONUS, BOOST);

/// One rule of an attribute group: how one attribute changes the group's value. All rules with the same `name` belong
/// to the same group.
struct AttributeGroup : SharedRecord {
    /// An addition is added to the value. A bonus multiplies the value and a boost divides it. Both are in basis
    /// points: an amount of 2,000 means a factor or divisor of 1.2.
    using MathType = AttributeMathType;

    std::string name;
    std::string attributeName;
    MathType mathType = MathType::ADDITION;
    std::optional<int> summationGroup;
    std::optional<int> multiplicationGroup;
    std::optional<SharedDictionary> context;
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
