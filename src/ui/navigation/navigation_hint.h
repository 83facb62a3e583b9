#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/hash_set.h"
#include "runtime/value.h"

namespace Nuvo {

/// A place in the interface: where the player is to go (a target), or what a link leads towards.
/// A parameter is a text or a list of texts, any of which will do; case does not matter.
/// In data it is its name and the keys of its parameters: "hero_upgrade hero_type".
struct NavigationHint : Object {
    NavigationHint() = default;
    /// From "name" and, as parameters, all other members.
    explicit NavigationHint(const ValueDictionary& members);

    /// Replaces the parameters by what `args` has under `paramKeys`. Transient ones stay.
    void Format(const ValueDictionary& args);
    void AddTransientParam(const std::string& key, const Value& value);
    /// Null when it has none of that key.
    const Value& GetParameter(std::string_view paramKey) const;
    HashSet<std::string> GetParameterAsSet(std::string_view paramKey) const;

    // For a link's hint. The parameters that both have must agree, and a null target fails.

    /// Its name is a part of the target's.
    bool Matches(const Ref<NavigationHint>& target) const;
    /// Its name is the target's.
    bool Completes(const Ref<NavigationHint>& target) const;

    /// For a target: the hint that names a later part of it, or else the longer, or else the first.
    Ref<NavigationHint> GetCloserMatch(const Ref<NavigationHint>& first, const Ref<NavigationHint>& second) const;

    ValueDictionary ToJSON() const;
    std::string ToString() const override;

    static void Describe(Fields<NavigationHint>& fields);

    std::string name;
    std::vector<std::string> paramKeys;
    ValueDictionary parameters;
    ValueDictionary transientParams;

private:
    bool ParametersMatch(const NavigationHint& target) const;
};

} // namespace Nuvo
