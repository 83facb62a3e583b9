/*
 * Registers the fields of the attribute records, from display options to group rules and curves,
 * and gives two of the records a readable text form. The strings are the external names of the
 * members, so a member can be renamed on its own, while changing a string changes the data format.
 */
#include "game/research/records/attribute.h"

#include "runtime/fields.h"
#include "runtime/format.h"

namespace Pellory {

// The text is a summary: it leaves out the sort order, the display scalar and the description.
std::string AttributeRenderOptions::ToString() const {
    return Format("name: {0}, category: {1}, iconName: {2}, displayRule: {3}", name, category, iconName, displayRule);
}

void AttributeRenderOptions::Describe(Fields<AttributeRenderOptions>& fields) {
    fields.Add("name", &AttributeRenderOptions::name)
        .Add("category", &AttributeRenderOptions::category)
        .Add("sort_order", &AttributeRenderOptions::sortOrder)
        .Add("icon_name", &AttributeRenderOptions::iconName)
        .Add("display_rule", &AttributeRenderOptions::displayRule)
        .Add("display_scalar", &AttributeRenderOptions::displayScalar)
        .Add("description", &AttributeRenderOptions::description);
}

std::string AttributeView::ToString() const {
    std::string pairs;
    // The context is optional, so a default dictionary takes its place if there is none.
    // `value_or` returns a temporary, which the range-based loop keeps alive until it ends.
    for (const auto& [key, value] : context.value_or(DictionaryRef()))
        pairs += Format("({0}, {1}) ", key, value);
    return Format("name: {0}, context: {1}, style: {2}, isUnlock: {3}", name, pairs, style, isUnlock);
}

void AttributeView::Describe(Fields<AttributeView>& fields) {
    fields.Add("name", &AttributeView::name)
        .Add("context", &AttributeView::context)
        .Add("style", &AttributeView::style)
        .Add("is_unlock", &AttributeView::isUnlock);
}

// The `name` is that of the group and is shared by all its rules, so it doesn't identify a single
// record.
void AttributeGroup::Describe(Fields<AttributeGroup>& fields) {
    fields.Add("name", &AttributeGroup::name)
        .Add("attribute_name", &AttributeGroup::attributeName)
        .Add("math_type", &AttributeGroup::mathType)
        .Add("summation_group", &AttributeGroup::summationGroup)
        .Add("multiplication_group", &AttributeGroup::multiplicationGroup)
        .Add("context", &AttributeGroup::context)
        .Add("active", &AttributeGroup::active);
}

// The levels are a map rather than a list, so a level without an amount is a missing key and not a
// zero.
void AttributeCurve::Describe(Fields<AttributeCurve>& fields) {
    fields.Add("curve_id", &AttributeCurve::curveId).Add("levels", &AttributeCurve::levels);
}

} // namespace Pellory
