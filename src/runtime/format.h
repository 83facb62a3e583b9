#pragma once

#include "runtime/culture.h"
#include "runtime/date_time.h"
#include "runtime/enum_names.h"
#include "runtime/value.h"

#include <span>

namespace Engine {

/// Converts any value to an argument for `Format`. A `NAMED_ENUM` becomes its name, an exception becomes its message,
/// and most types with a `ToString()` become the text that it returns.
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

/// Converts any value to text, in the same way as `Format("{0}", value)`.
template <class T>
std::string ToText(const T& value) {
    return ToFormatArgument(value).ToString();
}

/// Does the same as `Format`, but takes the arguments as a list.
std::string FormatValues(std::string_view pattern, std::span<const Value> arguments,
                         const Culture& culture = Culture::Invariant());

/// Returns the pattern with its placeholders replaced by the arguments. A placeholder has the form
/// "{index[,width][:format]}". "{{" and "}}" stand for single braces. `FormatNumber` and `Culture::FormatDate` explain
/// the formats. An invalid pattern throws `FormatError`, so a text from a player must always be an argument, never the
/// pattern.
template <class... Args>
std::string Format(const Culture& culture, std::string_view pattern, const Args&... arguments) {
    const std::array<Value, sizeof...(Args)> values{ToFormatArgument(arguments)...};
    return FormatValues(pattern, values, culture);
}

/// Replaces the placeholders in `pattern` by the arguments, in the invariant culture.
template <class... Args>
std::string Format(std::string_view pattern, const Args&... arguments) {
    return Format(Culture::Invariant(), pattern, arguments...);
}

} // namespace Engine
