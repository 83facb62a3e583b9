#include "localserver/common/written.h"

#include "runtime/regex.h"
#include "runtime/text.h"

namespace LocalServer {
namespace {

constexpr int maxLines = 10;

/// Matches invisible characters: control characters, marks that change the direction of the text, and characters
/// without a shape.
const Regex& Invisible() {
    static const Regex invisible(R"([[\p{Cc}\p{Default_Ignorable_Code_Point}]--[\t\r\n]])");
    return invisible;
}

/// Removes invisible characters, except those that change how letters or emoji look. Also removes each accent after the
/// fourth on a letter, since many accents would cover other lines.
std::string WithoutMischief(const std::string& text) {
    static const Regex mischief(R"([[\p{Cc}\p{Default_Ignorable_Code_Point}]--)"
                                R"([\t\r\n\x{200C}\x{200D}\x{FE0E}\x{FE0F}\x{E0020}-\x{E007F}]]|(?<=\p{M}{4})\p{M})");
    return mischief.Replace(text, "");
}

/// Limits the text to this number of lines. Further line breaks become spaces.
std::string WithLines(const std::string& text, int count) {
    static const Regex lineBreak(R"(\s*[\r\n\x{2028}\x{2029}]\s*)");
    return lineBreak.Replace(text, [&](const RegexMatch&) { return --count > 0 ? "\n" : " "; });
}

std::string RequireReadable(std::string text) {
    if (IsBlank(Invisible().Replace(text, "")))
        throw Refusal("Please write something first.");
    return text;
}

} // namespace

std::string Written(const Call& call, std::string_view name, int maxLength) {
    return RequireReadable(WithLines(WithoutMischief(call.Text(name, maxLength)), 1));
}

std::string WrittenIfAnything(const Call& call, std::string_view name, int maxLength) {
    return WithLines(WithoutMischief(call.Text(name, maxLength)), maxLines);
}

std::string WrittenName(const Call& call, std::string_view name, int maxLength) {
    return RequireReadable(Trim(Invisible().Replace(WithLines(WithoutMischief(call.Text(name, maxLength)), 1), "")));
}

} // namespace LocalServer
