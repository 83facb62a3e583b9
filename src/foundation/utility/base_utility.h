#pragma once

#include "foundation/collections/nullable.h"
#include "runtime/format.h"
#include "runtime/text.h"

namespace Nuvo {

class BaseUtility {
public:
    /// "Android" or "iOS"; nothing on any other platform.
    static std::optional<std::string> Platform();

    /// Timestamps are seconds since 1970 in UTC. Rounds to the millisecond.
    static DateTime TimestampToDateTime(double unixTimestamp) { return DateTime::FromUnixSeconds(unixTimestamp); }
    static double DateTimeToTimestamp(DateTime date) { return date.ToUnixSeconds(); }
    static double DatetimeToTimestamp(DateTime date) { return DateTimeToTimestamp(date); }

    /// 32 upper-case hexadecimal digits. Each UTF-16 unit outside ASCII counts as "?".
    static std::string CalculateMD5Hash(std::string_view input);

    /// One "key : value" line for each entry of a dictionary, which may be null.
    template <class Map>
    static std::string DictToString(const Map& dict) {
        const auto* map = ContainerOrNull(dict);
        return map ? Join(EntryLines(*map), "\n") : nullText;
    }

    /// For a dictionary of unknown type, or null: the same entries with nothing between them.
    static std::string DictToString(const Value& dict);

    /// The lines, each with its line break, gathered into texts of bounded length. A line is never cut.
    template <class Map>
    static std::vector<std::string> DictToStrings(const Map& dict, int maxLengthPerString) {
        return GatherLines(EntryLines(dict), maxLengthPerString);
    }

    template <class Sequence>
    static int32_t GetSequenceHashCode(const Sequence& sequence) {
        uint32_t hash = 487;
        for (const auto& element : sequence)
            hash = hash * 31 + static_cast<uint32_t>(HashOf(element));
        return static_cast<int32_t>(hash);
    }

    /// Words are separated by white space.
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

    static std::vector<std::string> GatherLines(const std::vector<std::string>& lines, int maxLength);
};

} // namespace Nuvo
