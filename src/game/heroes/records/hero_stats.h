#pragma once

#include "runtime/value.h"

#include <array>

namespace Pellory {

struct UserHeroShallow;

enum class StatDisplayType { DELTA, BASE };

/// Maps the names of stats to their values.
using HeroStatValues = Dictionary<std::string, int>;

class AbstractHeroStats {
public:
    using FormattedStats = Dictionary<std::string, Dictionary<StatDisplayType, std::string>>;

    static constexpr const char* FITNESS = "fitness";
    static constexpr const char* WITS = "wits";
    static constexpr const char* CHARM = "charm";
    static constexpr const char* LUCK = "luck";
    static constexpr const char* STYLE = "style";
    static constexpr const char* DAMAGE = "damage";
    static constexpr const char* MAX_HEALTH = "max_health";
    static constexpr const char* CARRY = "carry";

    /// The stats whose sum is a hero's influence.
    static constexpr std::array INFLUENCE_STATS{FITNESS, WITS, CHARM, LUCK, STYLE};
    static constexpr std::array ALL_STATS{FITNESS, WITS, CHARM, LUCK, STYLE, DAMAGE, MAX_HEALTH, CARRY};

    /// Formats the value of each stat as `BASE`, and the difference to its value in `targetStats` as `DELTA`. If
    /// `maxed` is set, each `DELTA` is "MAX" instead. Both dictionaries must contain every stat.
    static FormattedStats FormatStats(const HeroStatValues& baseStats,
                                      const std::optional<HeroStatValues>& targetStats = {}, bool maxed = false,
                                      bool hideZeroDiff = false, bool shortenDecimal = false,
                                      bool shortenToKilo = false);
};

/// Computes the stats of a hero type at any tier and level. A stat is the sum of the tier's value and the level's
/// value, modified by the player's attributes. `HeroAttributeUtils` explains which attributes `includeEquipmentSources`
/// and `includeNonHeroSources` select.
class UserHeroStats {
public:
    static int GetStat(int heroType, const std::string& stat, int tier, int level, const DictionaryRef& context = {},
                       bool includeEquipmentSources = true, bool includeNonHeroSources = true);
    /// `contexts` maps the name of a stat to the context of its attribute query.
    static HeroStatValues GetAllStats(int heroType, int tier, int level,
                                      const Dictionary<std::string, DictionaryRef>& contexts = {},
                                      bool includeEquipmentSources = true, bool includeNonHeroSources = true);
    static int GetTotalInfluenceStat(int heroType, int tier, int level, bool includeEquipmentSources = true,
                                     bool includeNonHeroSources = true, const DictionaryRef& context = {});
};

class UserHeroShallowExtension {
public:
    static int GetTotalInfluenceStat(const UserHeroShallow& hero);
};

} // namespace Pellory
