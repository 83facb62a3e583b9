#pragma once

#include "foundation/collections/nullable.h"
#include "runtime/format.h"
#include "runtime/text.h"

namespace Nuvo {

class BaseUtility {
public:
    /// Returns "Android" or "iOS", or nothing on other platforms.
    static std::optional<std::string> Platform();

    /// Converts a timestamp, which is in seconds since 1970 in UTC. The result is rounded to milliseconds.
    static DateTime TimestampToDateTime(double unixTimestamp) { return DateTime::FromUnixSeconds(unixTimestamp); }
    static double DateTimeToTimestamp(DateTime date) { return date.ToUnixSeconds(); }
    static double DatetimeToTimestamp(DateTime date) { return DateTimeToTimestamp(date); }

    /// Returns the MD5 hash of a text as 32 upper-case hexadecimal digits. Each UTF-16 unit that isn't ASCII counts as
    /// "?".
    static std::string CalculateMD5Hash(std::string_view input);

    /// Returns one line for each entry, as in "key : value". Returns "<null>" if `dict` is null.
    template <class Map>
    static std::string DictToString(const Map& dict) {
        const auto* map = ContainerOrNull(dict);
        return map ? Join(EntryLines(*map), "\n") : nullText;
    }

    /// Does the same as the other `DictToString` for a dictionary in a `Value`, but writes no line breaks between the
    /// entries.
    static std::string DictToString(const Value& dict);

    /// Writes one line for each entry of the dictionary, and joins the lines into texts of at most `maxLengthPerString`
    /// UTF-16 units. Lines aren't divided, so a single long line can exceed this.
    template <class Map>
    static std::vector<std::string> DictToStrings(const Map& dict, int maxLengthPerString) {
        return JoinLinesUpTo(maxLengthPerString, EntryLines(dict));
    }

    template <class Sequence>
    static int32_t GetSequenceHashCode(const Sequence& sequence) {
        uint32_t hash = 487;
        for (const auto& element : sequence)
            hash = hash * 31 + static_cast<uint32_t>(HashOf(element));
        return static_cast<int32_t>(hash);
    }

    /// Counts the words, which are separated by white space.
    static int WordCount(std::string_view text);

private:
    static constexpr const char* nullText = "<null>";

    template <class Map>
    static std::vector<std::string> EntryLines(const Map& dict) {
        std::vector<std::string> lines;
        for (const auto& [key, value] : dict)
            lines.push_back(Format("{0} : {1}", key, IsNullValue(value) ? nullText : ToText(value)));
        return lines;
    }

    static std::vector<std::string> JoinLinesUpTo(int maxLength, const std::vector<std::string>& lines);
};

} // namespace Nuvo
