#pragma once

#include "runtime/namespaces.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

struct RegexOptions {
    bool ignoreCase = false;
};

struct RegexMatch {
    /// Where the match lies in the text, in bytes.
    size_t position = 0;
    size_t length = 0;
    /// The whole match first. Nothing for a group that took no part.
    std::vector<std::optional<std::string>> groups;

    const std::string& Text() const { return *groups[0]; }
    /// Empty for a group that took no part.
    std::string Group(int index) const { return groups.at(index).value_or(""); }
};

/// A compiled regular expression over UTF-8, in ICU's syntax; safe on any thread.
/// Patterns may come from the server, so a match that backtracks without end throws `Error`.
class Regex {
public:
    /// Throws `ArgumentError` for a bad pattern.
    explicit Regex(std::string_view pattern, RegexOptions options = {});

    /// These search the whole text; anchor the pattern to match all of it.
    bool IsMatch(std::string_view text) const { return Match(text).has_value(); }
    std::optional<RegexMatch> Match(std::string_view text) const;
    std::vector<RegexMatch> Matches(std::string_view text) const;

    /// Replaces every match. The replacement is taken as it stands.
    std::string Replace(std::string_view text, std::string_view replacement) const;
    std::string Replace(std::string_view text, const std::function<std::string(const RegexMatch&)>& replace) const;

private:
    struct Compiled;

    std::vector<RegexMatch> Search(std::string_view text, size_t most) const;

    std::shared_ptr<const Compiled> compiled;
};

} // namespace Engine
