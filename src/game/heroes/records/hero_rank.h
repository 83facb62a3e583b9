#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

#include <optional>
#include <vector>

namespace Pellory {

/// One rank of a hero type. The costs and requirements are those of reaching it.
struct HeroRank : SharedRecord {
    int heroType = 0;
    int heroRank = 0;
    std::string name;
    std::string description;
    std::string displayedAsset;
    int rarity = 0;
    int costTime = 0;
    int costRes1 = 0;
    int costRes2 = 0;
    int costRes3 = 0;
    int costRes4 = 0;
    int costPoints = 0;
    /// The total number of shards at which the hero reaches this rank. Rank 1 is reached when the player gets the hero.
    int shardsRequired = 0;
    std::optional<int> tierRequired;
    bool active = false;
    /// Ids of `HeroAbility` records.
    std::vector<int> abilities;

    static void Describe(Fields<HeroRank>& fields);
};

struct HeroAbility : SharedRecord {
    int heroAbilityId = 0;
    std::string name;
    std::string description;
    std::string displayedAsset;
    /// Decides to which attribute source the attributes belong: the hero's abilities, or else the hero.
    bool isAbility = true;
    bool isGlobal = false;
    bool active = false;
    Dictionary<std::string, float> attributes;

    static void Describe(Fields<HeroAbility>& fields);
};

class HeroRankExtension {
public:
    static Ref<HeroRank> GetHeroRank(int heroType, int heroRank);
    /// Returns one entry for each ability id of the rank. An entry is null if the tables lack the ability.
    static std::vector<Ref<HeroAbility>> GetAbilities(const HeroRank& rank);
};

} // namespace Pellory
