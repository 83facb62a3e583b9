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
    /// The position and length of the match in the text, in bytes.
    size_t position = 0;
    size_t length = 0;
    /// The texts of the pattern's groups. The first one is the whole match. Null for a group that is not part of the
    /// match.
    std::vector<std::optional<std::string>> groups;

    const std::string& Text() const { return *groups[0]; }
    /// Returns the text of a group, or an empty text if the group is not part of the match.
    std::string Group(int index) const { return groups.at(index).value_or(""); }
};

/// A compiled regular expression for UTF-8 text, in the syntax of ICU. Safe to use on any thread. Patterns may come
/// from the server, so a search that takes too long throws an `Error`.
class Regex {
public:
    /// Throws `ArgumentError` if the pattern is invalid.
    explicit Regex(std::string_view pattern, RegexOptions options = {});

    /// This and the next two functions find matches anywhere in the text. To match only the whole text, the pattern
    /// needs "^" and "\z".
    bool IsMatch(std::string_view text) const { return Match(text).has_value(); }
    std::optional<RegexMatch> Match(std::string_view text) const;
    std::vector<RegexMatch> Matches(std::string_view text) const;

    /// Replaces all matches. The replacement is inserted as it is, so "$1" has no special meaning in it.
    std::string Replace(std::string_view text, std::string_view replacement) const;
    std::string Replace(std::string_view text, const std::function<std::string(const RegexMatch&)>& replace) const;

private:
    struct Compiled;

    std::vector<RegexMatch> Search(std::string_view text, size_t maxMatches) const;

    std::shared_ptr<const Compiled> compiled;
};

} // namespace Engine
