/*
 * Divides texts, changes the case of their words and removes tags.
 */
#include "foundation/utility/string_extension.h"

#include "foundation/localization/localization_service.h"
#include "runtime/regex.h"
#include "runtime/text.h"
#include "runtime/unicode.h"

namespace Nuvo {

std::vector<std::string> StringExtension::Chop(std::string_view str, int length) {
    std::vector<std::string> pieces;
    // A `length` of 0 or less gives no pieces, as does an empty text.
    while (length > 0 && !str.empty()) {
        size_t end = Utf16ToByteOffset(str, length);
        // If not even one character fits, because it has two UTF-16 units, the piece consists of this character.
        if (end == 0)
            ReadAndAdvance(str, end);
        pieces.emplace_back(str.substr(0, end));
        str.remove_prefix(end);
    }
    return pieces;
}

std::string StringExtension::ToTitleCase(std::string_view str) {
    static const Culture english = Culture::ForLanguage("en-US");
    return english.ToTitleCase(str);
}

std::string StringExtension::ToCamelCase(std::string_view str) {
    const Culture& culture = LocalizationService::CurrentCultureInfo();
    // Lower case comes first, because title case would leave words in capitals unchanged.
    // "HELLO_WORLD" becomes "hello world", then "Hello World", then "HelloWorld".
    return ReplaceAll(culture.ToTitleCase(culture.ToLower(ReplaceAll(str, "_", " "))), " ", "");
}

std::string StringExtension::StripTags(std::string_view str) {
    // A letter or a slash must follow the "<", so "a < b" and "<3" stay. The match ends at the
    // next ">".
    static const Regex tag("<[a-zA-Z/].*?>");
    return tag.Replace(str, "");
}

} // namespace Nuvo
