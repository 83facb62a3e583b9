/*
 * Fills the named placeholders of a text with values from a dictionary.
 */
#include "foundation/utility/quillon_formatter.h"

#include "runtime/regex.h"

namespace Nuvo {

std::string QuillonFormatter::QuillFormat(const Dictionary<std::string, std::string>& values, std::string_view format) {
    static const Regex placeholder(R"(\{([^\}]+)\})");
    return placeholder.Replace(format, [&](const RegexMatch& match) {
        const std::string token = match.Group(1);
        // Without a colon, `find` returns `npos`, and the whole token is the name.
        return values.Get(token.substr(0, token.find(':')), match.Text());
    });
}

} // namespace Nuvo
