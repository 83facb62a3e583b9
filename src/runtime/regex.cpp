/*
 * Compiles a pattern once and runs it over UTF-8 text. The constructor builds the compiled form,
 * which doesn't change afterwards. `Match`, `Matches` and both versions of `Replace` end up in
 * `Search`, which creates its own matcher for each call, so searches share no state. ICU reports
 * errors in a status variable, which becomes an exception after the ICU calls are done.
 */
#include "runtime/regex.h"

#include "runtime/error.h"
#include "runtime/text.h"

#include <unicode/regex.h>

namespace Engine {
namespace {

/// A search fails after this many steps of ICU, which take about a third of a second. One step is some ten thousand
/// operations.
constexpr int32_t maxSteps = 2000;

// Copies the current match out of the matcher, so the last `find` must have succeeded.
RegexMatch CurrentMatch(const icu::RegexMatcher& matcher, std::string_view text, UErrorCode& status) {
    // The matcher reads the text as UTF-8, so its positions are those of bytes.
    RegexMatch match;
    match.position = matcher.start(status);
    match.length = matcher.end(status) - match.position;
    // `groupCount()` doesn't count group 0, the whole match. A pattern with two groups therefore
    // gives three entries.
    for (int32_t group = 0; group <= matcher.groupCount(); ++group) {
        auto& captured = match.groups.emplace_back();
        // The start is -1 for a group that took no part in the match. Its entry stays null, so
        // that the later groups keep their numbers.
        if (const int32_t start = matcher.start(group, status); start >= 0)
            captured = text.substr(start, matcher.end(group, status) - start);
    }
    return match;
}

} // namespace

struct Regex::Compiled {
    std::string source;
    std::unique_ptr<icu::RegexPattern> pattern;
};

Regex::Regex(std::string_view pattern, RegexOptions options) {
    // With this flag, only "\n" ends a line for ".", "^" and "$".
    const uint32_t flags = UREGEX_UNIX_LINES | (options.ignoreCase ? UREGEX_CASE_INSENSITIVE : 0);
    auto result = std::make_shared<Compiled>();
    result->source = pattern;
    UParseError errorPosition{};
    UErrorCode status = U_ZERO_ERROR;
    result->pattern.reset(
        icu::RegexPattern::compile(icu::UnicodeString::fromUTF8(result->source), flags, errorPosition, status));
    if (U_FAILURE(status)) {
        throw ArgumentError("Bad pattern \"" + result->source + "\" at " + std::to_string(errorPosition.offset) + ": " +
                            u_errorName(status));
    }
    // This comes after the check, so a constructed `Regex` has a valid pattern.
    compiled = std::move(result);
}

std::optional<RegexMatch> Regex::Match(std::string_view text) const {
    std::vector<RegexMatch> matches = Search(text, 1);
    return matches.empty() ? std::nullopt : std::optional(std::move(matches[0]));
}

std::vector<RegexMatch> Regex::Matches(std::string_view text) const {
    return Search(text, SIZE_MAX);
}

std::string Regex::Replace(std::string_view text, std::string_view replacement) const {
    return Replace(text, [&](const RegexMatch&) { return std::string(replacement); });
}

std::string Regex::Replace(std::string_view text, const std::function<std::string(const RegexMatch&)>& replace) const {
    std::string result;
    size_t copiedUntil = 0;
    for (const RegexMatch& match : Matches(text)) {
        result.append(text.substr(copiedUntil, match.position - copiedUntil)).append(replace(match));
        // Example: with "#" for each digit in "a1b2", the first match adds "a#" and sets this to
        // 2, and the second adds "b#".
        copiedUntil = match.position + match.length;
    }
    return result.append(text.substr(copiedUntil));
}

std::vector<RegexMatch> Regex::Search(std::string_view text, size_t maxMatches) const {
    UErrorCode status = U_ZERO_ERROR;
    // The matcher reads the text through this object without a copy. It is declared before the
    // matcher, so it is destroyed after it.
    const icu::LocalUTextPointer input(utext_openUTF8(nullptr, text.data(), std::ssize(text), &status));
    const std::unique_ptr<icu::RegexMatcher> matcher(compiled->pattern->matcher(status));
    std::vector<RegexMatch> matches;
    if (U_SUCCESS(status)) {
        matcher->reset(input.getAlias()).setTimeLimit(maxSteps, status);
        while (matches.size() < maxMatches && matcher->find(status))
            matches.push_back(CurrentMatch(*matcher, text, status));
    }
    // `find` also returns false when it fails, for example at the time limit. Only the status
    // distinguishes this from the end of the matches.
    if (U_FAILURE(status))
        throw Error("Gave up matching \"" + compiled->source + "\": " + u_errorName(status));
    return matches;
}

} // namespace Engine
