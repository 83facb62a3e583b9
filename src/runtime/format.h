#pragma once

#include "runtime/culture.h"
#include "runtime/date_time.h"
#include "runtime/enum_names.h"
#include "runtime/value.h"

#include <span>

namespace Engine {

/// Anything as an argument of `Format`: a named enumeration shows its name, an exception its
/// message, and whatever has `ToString()` that.
template <class T>
Value ToFormatArgument(const T& argument) {
    if constexpr (NamedEnum<T>)
        return EnumName(argument);
    else if constexpr (std::is_same_v<T, char>)
        return std::string(1, argument);
    else if constexpr (isOptional<T>)
        return argument ? ToFormatArgument(*argument) : Value();
    else if constexpr (std::is_base_of_v<std::exception, T>)
        return argument.what();
    else if constexpr (std::is_same_v<T, Value> || std::is_same_v<T, DateTime>)
        return argument;
    else if constexpr (requires { argument.ToString(); })
        return argument.ToString();
    else if constexpr (Detail::isVector<T>)
        return "[" + std::to_string(argument.size()) + " items]";
    else if constexpr (std::is_constructible_v<Value, const T&>)
        return Value(argument);
    else
        return TypeName(typeid(T));
}

/// The text of anything, as `Format("{0}", x)` gives it.
template <class T>
std::string ToText(const T& value) {
    return ToFormatArgument(value).ToString();
}

/// `Format` with the arguments in a list.
std::string FormatValues(std::string_view pattern, std::span<const Value> arguments,
                         const Culture& culture = Culture::Invariant());

/// The one composite formatter: "{index[,width][:format]}", with "{{" and "}}" for braces. The
/// formats are those of `FormatNumber` and `Culture::FormatDate`. A bad pattern throws
/// `FormatError`, so a player's text is only ever an argument.
template <class... Args>
std::string Format(const Culture& culture, std::string_view pattern, const Args&... arguments) {
    const std::array<Value, sizeof...(Args)> values{ToFormatArgument(arguments)...};
    return FormatValues(pattern, values, culture);
}

/// In the invariant culture.
template <class... Args>
std::string Format(std::string_view pattern, const Args&... arguments) {
    return Format(Culture::Invariant(), pattern, arguments...);
}

} // namespace Engine
