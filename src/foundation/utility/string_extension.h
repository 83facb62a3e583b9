#pragma once

#include "runtime/format.h"

namespace Nuvo {

class StringExtension {
public:
    /// Pieces of `length` UTF-16 units, the last one shorter. A cut never falls inside a character.
    static std::vector<std::string> Chop(std::string_view str, int length);

    /// By the rules of American English; a word all in capitals stays.
    static std::string ToTitleCase(std::string_view str);

    /// "hello_big_world" gives "HelloBigWorld".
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
