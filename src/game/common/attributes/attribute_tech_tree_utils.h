#pragma once

#include "runtime/dictionary.h"
#include "runtime/hash_set.h"

namespace Pellory {

struct AttributeGroup;
struct AttributeRenderOptions;
struct AttributeView;

/// Reads the tables about attributes. Before the tables exist, the results are null or empty.
class AttributeTechTreeUtils {
public:
    using RulesByAttribute = Dictionary<std::string, std::vector<Ref<AttributeGroup>>>;
    using GroupNamesByAttribute = Dictionary<std::string, HashSet<std::string>>;
    using RuleVisitor = std::function<void(const std::string& attributeName, const Ref<AttributeView>& attribute,
                                           const AttributeGroup& rule)>;

    static Ref<AttributeView> GetAttribute(const std::string& name);
    /// Returns the value that an attribute curve has at this level. Returns null if the curve or the value doesn't
    /// exist.
    static std::optional<float> GetCurveValue(int curveId, int level);
    static const RulesByAttribute& GetRules(const std::string& groupName);
    /// Calls `visit` for each active rule of this attribute group, in the order of the table. A rule says how one
    /// attribute changes the value of the group. Rules whose attribute doesn't exist are left out.
    static void ForEachActiveRule(const std::string& groupName, const RuleVisitor& visit);

    /// Maps each attribute to the attribute groups that have a rule for it. Rules that aren't active are included. The
    /// result is cached.
    static const GroupNamesByAttribute& AttributeGroupNamesByAttributeName();

private:
    static GroupNamesByAttribute PopulateAttributeGroups(GroupNamesByAttribute groupNames);
};

class AttributeGroupExtension {
public:
    /// Returns how views show the attribute that `rule` is about, such as its name and icon. Returns null if the tables
    /// don't define this.
    static Ref<AttributeRenderOptions> GetDisplayedStyle(const AttributeGroup& rule);
};

} // namespace Pellory
