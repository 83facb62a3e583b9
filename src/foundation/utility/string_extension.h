#pragma once

#include "runtime/format.h"

namespace Nuvo {

class StringExtension {
public:
    /// Divides a text into pieces of `length` UTF-16 units. It never divides a code point, so a piece may have one unit
    /// less or more. The last piece may be shorter.
    static std::vector<std::string> Chop(std::string_view str, int length);

    /// Writes the first letter of each word in upper case and the others in lower case, by the rules of American
    /// English. Words that only have upper-case letters stay unchanged.
    static std::string ToTitleCase(std::string_view str);

    /// Converts a text such as "hello_big_world" into "HelloBigWorld".
    static std::string ToCamelCase(std::string_view str);

    /// Removes rich-text tags.
    static std::string StripTags(std::string_view str);

    template <class... Args>
    static std::string FormatWith(std::string_view format, const Culture& provider, const Args&... args) {
        return Format(provider, format, args...);
    }

    template <class... Args>
    static std::string FormatWith(std::string_view format, const NumberFormat& provider, const Args&... args) {
        Culture culture;
        culture.numberFormat = provider;
        return Format(culture, format, args...);
    }
};

} // namespace Nuvo
