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
std::string WithoutHarmfulCharacters(const std::string& text) {
    static const Regex harmfulCharacters(
        R"([[\p{Cc}\p{Default_Ignorable_Code_Point}]--)"
        R"([\t\r\n\x{200C}\x{200D}\x{FE0E}\x{FE0F}\x{E0020}-\x{E007F}]]|(?<=\p{M}{4})\p{M})");
    return harmfulCharacters.Replace(text, "");
}

/// Limits the text to this number of lines. Further line breaks become spaces.
std::string LimitLines(const std::string& text, int maxLineCount) {
    static const Regex lineBreak(R"(\s*[\r\n\x{2028}\x{2029}]\s*)");
    int lineCount = 1;
    return lineBreak.Replace(text, [&](const RegexMatch&) { return ++lineCount <= maxLineCount ? "\n" : " "; });
}

std::string RequireReadable(std::string text) {
    if (IsBlank(Invisible().Replace(text, "")))
        throw Refusal("Please write something first.");
    return text;
}

} // namespace

std::string WrittenText(const Call& call, std::string_view name, int maxLength) {
    const std::string text = WithoutHarmfulCharacters(call.Text(name, maxLength));
    return RequireReadable(LimitLines(text, /*maxLineCount=*/1));
}

std::string OptionalText(const Call& call, std::string_view name, int maxLength) {
    return LimitLines(WithoutHarmfulCharacters(call.Text(name, maxLength)), maxLines);
}

std::string NameWithoutInvisibleCharacters(const Call& call, std::string_view name, int maxLength) {
    const std::string line = LimitLines(WithoutHarmfulCharacters(call.Text(name, maxLength)), /*maxLineCount=*/1);
    return RequireReadable(Trim(Invisible().Replace(line, "")));
}

} // namespace LocalServer
