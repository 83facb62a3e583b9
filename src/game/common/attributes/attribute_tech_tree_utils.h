#pragma once

#include "runtime/dictionary.h"
#include "runtime/hash_set.h"

namespace Pellory {

struct AttributeGroup;
struct AttributeRenderOptions;
struct AttributeView;

/// Reads the attribute tables. Before there are any tables, everything is absent.
class AttributeTechTreeUtils {
public:
    using RulesByAttribute = Dictionary<std::string, std::vector<Ref<AttributeGroup>>>;
    using GroupNamesByAttribute = Dictionary<std::string, HashSet<std::string>>;
    using RuleVisitor = std::function<void(const std::string& attributeName, const Ref<AttributeView>& attribute,
                                           const AttributeGroup& rule)>;

    static Ref<AttributeView> GetAttribute(const std::string& name);
    /// Nothing when the curve or its level is missing.
    static std::optional<float> GetCurveValue(int curveId, int level);
    static const RulesByAttribute& GetRules(const std::string& groupName);
    /// Visits the group's active rules whose attribute is defined, in table order.
    static void ForEachActiveRule(const std::string& groupName, const RuleVisitor& visit);

    /// The groups that read each attribute, by active rules or not. Cached.
    static const GroupNamesByAttribute& AttributeGroupNamesByAttributeName();

private:
    static GroupNamesByAttribute PopulateAttributeGroups(GroupNamesByAttribute index);
};

class AttributeGroupExtension {
public:
    /// How the rule's attribute is shown; null when that is not defined.
    static Ref<AttributeRenderOptions> GetDisplayedStyle(const AttributeGroup& rule);
};

} // namespace Pellory
