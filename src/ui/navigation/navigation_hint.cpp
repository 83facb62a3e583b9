/*
 * Compares places in the interface by name and parameters, so that guidance can find the link that
 * leads towards a target. The constructor and `Format` fill `parameters`, while
 * `AddTransientParam` fills a second dictionary that outlasts `Format`. `GetParameter` reads both,
 * and `ParametersMatch` builds on it. `Matches` and `Completes` share that check and differ only
 * in how they compare the names. A hint read from XML has only keys, so its parameters don't
 * affect a comparison until `Format` supplies values.
 */
#include "ui/navigation/navigation_hint.h"

#include "runtime/fields.h"
#include "runtime/text.h"

#include <algorithm>

namespace Nuvo {
namespace {

/// Converts the value of a hint's parameter to lower case, because parameters are compared without regard to case. A
/// set becomes a list.
Value ToParameter(const Value& value) {
    if (const auto set = value.TryAs<HashSet<std::string>>())
        return ToParameter(set->ToVector());
    if (!value.IsList())
        return ToLower(value.ToString());
    const ListRef members;
    for (const Value& member : value.AsList())
        members.Add(ToLower(member.ToString()));
    return members;
}

} // namespace

NavigationHint::NavigationHint(const DictionaryRef& members) : name(members.Get("name").AsOrDefault<std::string>()) {
    // "name" has to be removed before `Format` runs. Otherwise the name would also be stored as a
    // parameter, and `ParametersMatch` would compare it.
    paramKeys = members.Keys();
    std::erase(paramKeys, "name");
    Format(members);
}

void NavigationHint::Format(const DictionaryRef& args) {
    // A key that is missing from `args` is left without a value instead of keeping its old one.
    // `ParametersMatch` then ignores it.
    parameters.Clear();
    for (const std::string& key : paramKeys) {
        if (const Value* value = args.Find(key))
            parameters.Set(key, ToParameter(*value));
    }
}

void NavigationHint::AddTransientParam(const std::string& key, const Value& value) {
    // `ParametersMatch` only looks at the keys listed here, so a transient parameter must be
    // listed too.
    paramKeys.push_back(key);
    transientParams.Set(key, ToParameter(value));
}

const Value& NavigationHint::GetParameter(std::string_view paramKey) const {
    // If both dictionaries have the key, the value from `Format` wins.
    return (parameters.Contains(paramKey) ? parameters : transientParams).Get(paramKey);
}

HashSet<std::string> NavigationHint::GetParameterAsSet(std::string_view paramKey) const {
    const Value& parameter = GetParameter(paramKey);
    HashSet<std::string> members;
    if (parameter.IsList())
        members.AddAll(parameter.As<std::vector<std::string>>());
    else if (parameter.IsText())
        members.Add(parameter.AsText());
    return members;
}

bool NavigationHint::Matches(const Ref<NavigationHint>& target) const {
    return target && target->name.find(name) != std::string::npos && ParametersMatch(*target);
}

bool NavigationHint::Completes(const Ref<NavigationHint>& target) const {
    return target && target->name == name && ParametersMatch(*target);
}

Ref<NavigationHint> NavigationHint::GetCloserMatch(const Ref<NavigationHint>& first,
                                                   const Ref<NavigationHint>& second) const {
    // This hint is the target. In its name, such as "home_room_upgrade", the later parts describe the place more
    // exactly, so "upgrade" is closer than "room". If both begin at the same place, the longer name is closer.
    const auto closeness = [this](const NavigationHint& hint) {
        // For the target "home_room_upgrade", "room" gives (5, 4) and "upgrade" gives (10, 7), so
        // "upgrade" wins. "home" gives (0, 4) and "home_room" gives (0, 9), so there the length
        // decides. A name that isn't contained gets -1 and loses even to one that begins at 0.
        const size_t start = name.find(hint.name);
        const std::ptrdiff_t startIfContained = start == std::string::npos ? -1 : static_cast<std::ptrdiff_t>(start);
        return std::pair(startIfContained, hint.name.size());
    };
    return closeness(*second) > closeness(*first) ? second : first;
}

DictionaryRef NavigationHint::ToJSON() const {
    // Works on a copy, because otherwise "name" would become one of the hint's parameters.
    const DictionaryRef members = parameters.Clone();
    members.Set("name", name);
    return members;
}

std::string NavigationHint::ToString() const {
    return Json::Write(ToJSON());
}

void NavigationHint::Describe(Fields<NavigationHint>& fields) {
    fields.ReadWith([](const Value& data, NavigationHint& hint, ReadContext& context) {
        std::vector<std::string> words = Split(FromValue<std::string>(data, context), " ", SplitOptions::RemoveEmpty);
        if (words.empty())
            context.Fail("a navigation hint needs a name");
        hint.name = words.front();
        hint.paramKeys.assign(words.begin() + 1, words.end());
    });
    fields.WriteWith([](const NavigationHint& hint, WriteContext&) {
        std::string text = hint.name;
        for (const std::string& key : hint.paramKeys)
            text += " " + key;
        return Value(text);
    });
}

bool NavigationHint::ParametersMatch(const NavigationHint& target) const {
    // If this hint has the values "ranger" and "mage" for a key, a target with "mage" matches, and
    // one with "warrior" doesn't. One key without a common value is enough to make the result
    // false.
    return std::ranges::all_of(target.paramKeys, [&](const std::string& key) {
        // A parameter that only one of the hints has doesn't matter.
        if (GetParameter(key).IsNull() || target.GetParameter(key).IsNull())
            return true;
        const HashSet<std::string> targetValues = target.GetParameterAsSet(key);
        return std::ranges::any_of(GetParameterAsSet(key).ToVector(),
                                   [&](const std::string& value) { return targetValues.Contains(value); });
    });
}

} // namespace Nuvo
