#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/hash_set.h"
#include "runtime/value.h"

namespace Nuvo {

/// A place in the interface: the target to which the player is guided, or a place to which a link leads. Each parameter
/// is a text or a list of texts. Two parameters match if they have a text in common.
///
/// In XML, a hint consists of its name and the keys of its parameters, such as "hero_upgrade hero_type".
struct NavigationHint : Object {
    NavigationHint() = default;
    /// Creates a hint from a dictionary. The member "name" is its name, and all other members are parameters.
    explicit NavigationHint(const DictionaryRef& members);

    /// Takes the values of the `paramKeys` from `args`, and makes them the new `parameters`. Doesn't change
    /// `transientParams`.
    void Format(const DictionaryRef& args);
    void AddTransientParam(const std::string& key, const Value& value);
    /// Returns null if there is no parameter with this key.
    const Value& GetParameter(std::string_view paramKey) const;
    HashSet<std::string> GetParameterAsSet(std::string_view paramKey) const;

    // The next two functions compare this hint, the place to which a `NavigationLink` leads, with `target`, the place
    // to which the player is guided. They return false if `target` is null, or if both hints have the same parameter
    // with different values.

    /// Returns true if the target's name contains this hint's name, for example if this hint is "room" and the target
    /// is "room_upgrade". A link to this place then brings the player closer to the target.
    bool Matches(const Ref<NavigationHint>& target) const;
    /// Returns true if both hints have the same name. A link to this place then leads directly to the target.
    bool Completes(const Ref<NavigationHint>& target) const;

    /// Returns which of two hints is closer to this hint, the target. It is the hint whose name begins later in the
    /// target's name: for the target "home_room_upgrade", "upgrade" is closer than "room". If both begin at the same
    /// place, it is the one with the longer name. Returns `first` if both are equally close.
    Ref<NavigationHint> GetCloserMatch(const Ref<NavigationHint>& first, const Ref<NavigationHint>& second) const;

    DictionaryRef ToJSON() const;
    std::string ToString() const override;

    static void Describe(Fields<NavigationHint>& fields);

    std::string name;
    std::vector<std::string> paramKeys;
    DictionaryRef parameters;
    DictionaryRef transientParams;

private:
    bool ParametersMatch(const NavigationHint& target) const;
};

} // namespace Nuvo
