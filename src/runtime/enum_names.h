#pragma once

#include "runtime/error.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

/// Declares an `enum class` whose member names are available at run time. Use it at namespace scope:
///
///     NAMED_ENUM(LogLevel, DEBUG = 1, WARNING, ERROR);
///
/// Values must be integer literals. Use this macro for enumerations whose names are shown, parsed or written in data. A
/// plain `enum class` can only be read and written as a number.
#define NAMED_ENUM(Name, ...)                                                                                          \
    enum class Name : int32_t;                                                                                         \
    [[maybe_unused]] inline const ::Engine::EnumNames& NamesOf(Name) {                                                 \
        static const ::Engine::EnumNames names(#Name, #__VA_ARGS__);                                                   \
        return names;                                                                                                  \
    }                                                                                                                  \
    enum class Name : int32_t { __VA_ARGS__ }

namespace Engine {

/// The names and values of an enumeration's members, in the order of their declaration.
class EnumNames {
public:
    struct Member {
        std::string name;
        int32_t value;
    };

    EnumNames(std::string_view typeName, std::string_view declaration);

    const std::string& TypeName() const { return typeName; }
    const std::vector<Member>& Members() const { return members; }
    bool IsDefined(int32_t value) const;

    /// Returns the name of the member with this value. If there is none, returns the number as text.
    std::string NameOf(int32_t value) const;

    /// Returns the value of the member with this name. If no name matches exactly, case and underscores are ignored, so
    /// "top_left" finds `TopLeft`. Returns null if there is no such member.
    std::optional<int32_t> ValueOf(std::string_view name) const;

private:
    std::string typeName;
    std::vector<Member> members;
};

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E value) { NamesOf(value); };

template <NamedEnum E>
std::string EnumName(E value) {
    return NamesOf(value).NameOf(static_cast<int32_t>(value));
}

template <NamedEnum E>
bool IsDefined(E value) {
    return NamesOf(value).IsDefined(static_cast<int32_t>(value));
}

template <NamedEnum E>
std::optional<E> TryParseEnum(std::string_view name) {
    const std::optional<int32_t> value = NamesOf(E()).ValueOf(name);
    return value ? std::optional(static_cast<E>(*value)) : std::nullopt;
}

template <NamedEnum E>
std::vector<E> EnumValues() {
    std::vector<E> values;
    for (const EnumNames::Member& member : NamesOf(E()).Members())
        values.push_back(static_cast<E>(member.value));
    return values;
}

} // namespace Engine
