#include "observation/prerequisites/prerequisite_converter.h"

#include "observation/prerequisites/prerequisite_set.h"
#include "observation/prerequisites/set_prerequisite.h"
#include "runtime/fields.h"

#include <algorithm>

namespace Nuvo {
namespace {

using enum PrerequisiteType;

constexpr std::pair<std::string_view, PrerequisiteType> prerequisiteTypeMap[] = {
    {"eq", EQUAL},       {"gt", GREATER},          {"ge", GREATER_EQUAL}, {"lt", LESS},
    {"le", LESS_EQUAL},  {"ne", NOT_EQUAL},        {"mod", MOD},          {"il", IS_LATIN},
    {"sw", STARTS_WITH}, {"nsw", NOT_STARTS_WITH}, {"all", ALL},          {"any", ANY},
};

struct Operator {
    PrerequisiteType type = ILLEGAL;
    /// If the prerequisite is written in the short JSON form, this is the entry with the operator and its arguments,
    /// such as `"ge": ["12", 5]`. Null in the long form, where the member "type" contains the operator.
    const DictionaryRef::value_type* shortFormEntry = nullptr;
};

/// Reads the operator of a prerequisite in the long form, such as `{"type": 3, "prerequisite_id": 12, "operand": 5}`.
PrerequisiteType ReadLongFormType(const Value& data, ReadContext& context) {
    const ReadContext::Step errorPathStep(context, "type");
    return FromValue<std::optional<PrerequisiteType>>(data.Get("type"), context).value_or(ILLEGAL);
}

/// Reads the operator of a prerequisite in the long form, `{"type": 3, ...}`, or in the short form, `{"ge": [...]}`.
Operator ReadOperator(const Value& data, ReadContext& context) {
    if (!data.IsDictionary())
        context.FailExpected("a dictionary", data);
    if (const PrerequisiteType longFormType = ReadLongFormType(data, context); longFormType != ILLEGAL)
        return {longFormType};
    if (data.AsDictionary().IsEmpty())
        return {ILLEGAL};
    const DictionaryRef::value_type& first = *data.AsDictionary().begin();
    for (const auto& [key, type] : prerequisiteTypeMap) {
        if (key == first.key)
            return {.type = type, .shortFormEntry = &first};
    }
    return {ILLEGAL};
}

/// Reads an id and the operand with which its value is compared, such as `["12", 5]` or `["locale", "en"]`. With an id
/// such as "12", the operand can't be a text.
void ReadIdAndOperand(const Value& data, BasicPrerequisite& leaf, ReadContext& context) {
    if (!data.IsList() || data.AsList().Count() < 2)
        context.Fail("expected a list of an id and an operand");
    const Value& id = data.AsList()[0];
    const Value& operand = data.AsList()[1];
    if (operand.IsInteger())
        leaf.operand = FromValue<int32_t>(operand, context);
    if (id.IsText())
        leaf.prerequisiteId = TryParse<int32_t>(id.AsText());
    if (!leaf.prerequisiteId) {
        leaf.prerequisiteIdString = id.AsOrDefault<std::string>();
        leaf.operandString = operand.TryAs<std::string>();
    }
}

/// Call this if a prerequisite in a set is null.
[[noreturn]] void FailForNullPrerequisite(const ReadContext& context) {
    context.Fail("a rule cannot be null");
}

} // namespace

Ref<BasePrerequisite> PrerequisiteConverter::NewPrerequisite(const DictionaryRef& data, ReadContext& context) {
    const PrerequisiteType type = ReadOperator(data, context).type;
    // `ReadOperator` also knows the operator `MOD`, but the client doesn't support it.
    if (type == ILLEGAL || type == MOD || !IsDefined(type))
        context.Fail("PrerequisiteType not recognized in conversion!");
    if (type == ALL || type == ANY)
        return New<SetPrerequisite>();
    return New<BasicPrerequisite>();
}

void PrerequisiteConverter::ReadLeaf(const Value& data, BasicPrerequisite& leaf, ReadContext& context) {
    const auto [type, shortFormEntry] = ReadOperator(data, context);
    // The short form is `{"ge": ["12", 5]}`, and the long one `{"type": 3, "prerequisite_id": 12, "operand": 5}`.
    if (shortFormEntry) {
        const ReadContext::Step errorPathStep(context, shortFormEntry->key);
        leaf.type = type;
        ReadIdAndOperand(shortFormEntry->value, leaf, context);
    } else {
        FieldsOf<BasicPrerequisite>().ReadMembers(data, &leaf, context);
    }
}

void PrerequisiteConverter::ReadSet(const Value& data, SetPrerequisite& set, ReadContext& context) {
    const auto [type, shortFormEntry] = ReadOperator(data, context);
    // The short form is `{"all": [...]}`, and the long one `{"type": 100, "prerequisites": [...]}`.
    if (shortFormEntry) {
        const ReadContext::Step errorPathStep(context, shortFormEntry->key);
        set.type = type;
        set.prerequisites = FromValue<decltype(set.prerequisites)>(shortFormEntry->value, context);
    } else {
        FieldsOf<SetPrerequisite>().ReadMembers(data, &set, context);
    }
    // Throws if the list contains null. The usual conversion leaves out null entries, which would silently remove a
    // condition.
    const Value& prerequisites = shortFormEntry ? shortFormEntry->value : data.Get("prerequisites");
    if (prerequisites.IsList() && std::ranges::any_of(prerequisites.AsList(), &Value::IsNull))
        FailForNullPrerequisite(context);
}

void PrerequisiteSetConverter::Read(const Value& data, PrerequisiteSet& set, ReadContext& context) {
    // The groups are either in the object itself or in its member "prerequisites". `step` adds the name of that member
    // to error messages.
    const Value* groupsMember = data.IsDictionary() ? data.AsDictionary().Find("prerequisites") : nullptr;
    std::optional<ReadContext::Step> step;
    if (groupsMember)
        step.emplace(context, "prerequisites");
    const Value& groups = groupsMember ? *groupsMember : data;
    if (!groups.IsDictionary())
        context.FailExpected("a dictionary", groups);
    set.prerequisites = FromValue<decltype(set.prerequisites)>(groups, context);
    for (const auto& [group, prerequisite] : set.prerequisites) {
        const ReadContext::Step groupStep(context, group);
        if (!prerequisite)
            FailForNullPrerequisite(context);
    }
}

} // namespace Nuvo
