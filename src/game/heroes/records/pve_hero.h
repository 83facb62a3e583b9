/*
 * Declares the records of PvE heroes and their stats, which share heroType as their link, and
 * helpers that look up a hero's assets.
 */
#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/value.h"

#include <optional>
#include <vector>

namespace Pellory {

/// A hero that the game controls and that players meet in battle.
struct PveHero : SharedRecord {
    int heroType = 0;
    std::string name;
    std::vector<std::string> tags;
    // Holds the entries displayed_asset and avatar_asset, which PveHeroExtension reads.
    SharedDictionary style;

    static void Describe(Fields<PveHero>& fields);
};

// Holds a single stat, so a hero with three stats needs three records.
struct PveHeroStat : SharedRecord {
    int heroType = 0;
    std::string stat;
    int value = 0;
    std::string bonusAttributeGroup;

    static void Describe(Fields<PveHeroStat>& fields);
};

class PveHeroExtension {
public:
    static std::optional<std::string> GetDisplayedAsset(const PveHero& hero);
    static std::optional<std::string> GetAvatarAsset(const PveHero& hero);
};

} // namespace Pellory
