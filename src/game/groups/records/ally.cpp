/*
 * Connects the ally records to the server's fields, sorts allies, and looks up their hero, owner
 * and stat bonuses. An ally is found in `AllyStore` by its user id and ally id together, while the
 * ally id alone selects its hero. A stat bonus takes a detour: the stat's name becomes a number,
 * by which `AttackMultiplierIn` chooses one of eight multipliers.
 */
#include "game/groups/records/ally.h"

#include "game/core/stores/user_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/groups/model/ally_store.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/records/hero.h"
#include "runtime/fields.h"
#include "runtime/format.h"
#include "runtime/sort.h"

#include <tuple>

namespace Pellory {

// Biomes count from 1 but the array from 0, so biome 3 reads index 2. Biomes outside 1 to 8, such
// as 0 or 9, give 0 instead of reading outside the array. The order of this list decides which
// biome gets which value.
int BiomeAttackMultipliers::AttackMultiplierIn(int biome) const {
    const std::array multipliers{biome1AttackMultiplier, biome2AttackMultiplier, biome3AttackMultiplier,
                                 biome4AttackMultiplier, biome5AttackMultiplier, biome6AttackMultiplier,
                                 biome7AttackMultiplier, biome8AttackMultiplier};
    return 1 <= biome && biome <= std::ssize(multipliers) ? multipliers[biome - 1] : 0;
}

void BiomeAttackMultipliers::Describe(Fields<BiomeAttackMultipliers>& fields) {
    fields.Add("biome1_attack_multiplier", &BiomeAttackMultipliers::biome1AttackMultiplier)
        .Add("biome2_attack_multiplier", &BiomeAttackMultipliers::biome2AttackMultiplier)
        .Add("biome3_attack_multiplier", &BiomeAttackMultipliers::biome3AttackMultiplier)
        .Add("biome4_attack_multiplier", &BiomeAttackMultipliers::biome4AttackMultiplier)
        .Add("biome5_attack_multiplier", &BiomeAttackMultipliers::biome5AttackMultiplier)
        .Add("biome6_attack_multiplier", &BiomeAttackMultipliers::biome6AttackMultiplier)
        .Add("biome7_attack_multiplier", &BiomeAttackMultipliers::biome7AttackMultiplier)
        .Add("biome8_attack_multiplier", &BiomeAttackMultipliers::biome8AttackMultiplier);
}

void Ally::Describe(Fields<Ally>& fields) {
    fields.Inherit<BaseAlly<User>>()
        .Inherit<BiomeAttackMultipliers>()
        .Add("ally_id", &Ally::allyId)
        .Add("group_tag", &Ally::groupTag)
        .Add("group_id", &Ally::groupId);
}

void AllyStatsInfo::Describe(Fields<AllyStatsInfo>& fields) {
    fields.Inherit<BaseAllyStatsInfo>().Inherit<BiomeAttackMultipliers>().Add("resource_bonus",
                                                                              &AllyStatsInfo::resourceBonus);
}

std::string AllyKey::ToString() const {
    return Format("({0}, {1})", userId, allyId);
}

// Equal costs are ordered by ally id and then by user id. If `a` costs 500 and `b` costs 300, this
// compares 300 with 500, so `a` comes first.
int AllyComparer::operator()(const Ref<Ally>& a, const Ref<Ally>& b) const {
    // `a` and `b` are swapped for the cost, so that the highest cost comes first.
    return Compare(std::tie(b->cost, a->allyId, a->userId), std::tie(a->cost, b->allyId, b->userId));
}

// The numbers serve as biomes for `AttackMultiplierIn`, so one outside 1 to 8 would give a bonus
// of 0.
const Dictionary<std::string, int> AllyExtension::STAT_TO_ALLY_MULTIPLIER_MAP{
    {"fitness", 1}, {"wits", 2}, {"charm", 3}, {"style", 4}, {"luck", 5}};

// An ally without an owner counts as not hired.
bool AllyExtension::IsHiredByMe(const Ally& ally) {
    return ally.owner && ally.owner->userId == UserStore::Instance().UserId();
}

bool AllyExtension::IsOfferedByMe(const Ally& ally) {
    return ally.userId == UserStore::Instance().UserId();
}

// Prefers the store's record and falls back to the one given. `ally` must not be null, as its ids
// are read first.
Ref<Ally> AllyExtension::GetUpdatedAlly(const Ref<Ally>& ally) {
    const Ref<Ally> stored = AllyStore::Instance().GetAlly(ally->userId, ally->allyId);
    return stored ? stored : ally;
}

Ref<Hero> AllyExtension::GetHero(int allyId) {
    return TechTreeStore::Tables().heroes[allyId];
}

std::string AllyExtension::GetName(const Ally& ally) {
    const Ref<Hero> hero = GetHero(ally);
    // The hero may be missing from the table, and the ally then gets a general name.
    return hero ? HeroExtension::GetName(*hero) : "Ally";
}

// The group fields are set from the ally after `User::Of`, so names formatted for this user show
// the ally's group.
Ref<User> AllyExtension::ToUser(const Ally& ally) {
    const Ref<User> user = User::Of(ally);
    user->groupTag = ally.groupTag;
    user->groupId = ally.groupId;
    return user;
}

int AllyExtension::GetMultiplier(const Ally& ally, std::string_view statName) {
    // The server sends the bonus to each stat as the multiplier of one biome.
    return ally.AttackMultiplierIn(/*biome=*/GetMultiplierKey(statName));
}

// Shares the key lookup with `AllyExtension`, so a stat means the same biome in both kinds of
// record.
int AllyStatsInfoExtension::GetMultiplier(const AllyStatsInfo& stats, std::string_view statName) {
    return stats.AttackMultiplierIn(/*biome=*/AllyExtension::GetMultiplierKey(statName));
}

} // namespace Pellory
