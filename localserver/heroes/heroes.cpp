/*
 * Keeps the player's hero records and the values derived from them. A record can exist before the
 * hero is hired, for example to collect shards; "active" tells the two states apart. Experience
 * and tier determine the level, and tier and level determine the maximum health, so a change must
 * update them in this order. SetExperience and SetTier do so through SetAndUpdateLevel, which also
 * carries the difference over to the current health and to a running healing timer. Thresholds and
 * stats come from the tables in World.
 */
#include "localserver/heroes/heroes.h"

#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/equipment/furniture.h"
#include "localserver/home/rooms.h"
#include "runtime/format.h"

namespace LocalServer {
namespace {

constexpr const char* heroesKey = "user_heroes";
constexpr const char* healsKey = "hero_healing_timers";

/// Returns how many shards a hero needs in total to reach a rank. Null above the highest rank.
const Value& ShardsFor(int heroType, int rank) {
    return World::RequireRow("hero_ranks", heroType).Get(ToText(rank)).Get("shards_required");
}

const Value& TierRowOf(const DictionaryRef& hero) {
    return TierRow(hero, hero.At("hero_tier").As<int>());
}

// The result is a total counted from the start, not the step from the level before. The curve
// belongs to the hero's current tier, so a new tier may change the threshold of the same level.
int64_t ExperienceFor(const DictionaryRef& hero, int level) {
    const Value& levels =
        World::RequireRow("hero_level_curves", TierRowOf(hero).Get("level_curve_id").As<int>()).Get("levels");
    return levels.Get(ToText(level)).Get("experience_required").As<int64_t>();
}

/// Updates the hero's level, which depends on their experience. At the last level of the tier, "level_experience_end"
/// is null.
void UpdateLevel(const DictionaryRef& hero) {
    // Suppose levels 2 and 3 need 100 and 250 experience. With 120 experience the hero gets level
    // 2, a start of 100 and an end of 250. If the tier ends at level 2, the end is null.
    // Experience beyond the last level isn't cut off, so it counts once the tier rises.
    const int lastLevel = TierRowOf(hero).Get("max_level").As<int>();
    const auto experience = hero.At("experience").As<int64_t>();
    int level = 1;
    // The search starts at level 1 each time, so the level can also fall. Testing the last level
    // first avoids looking up a threshold beyond it.
    while (level < lastLevel && experience >= ExperienceFor(hero, level + 1))
        ++level;
    hero["level"] = level;
    hero["level_experience_start"] = ExperienceFor(hero, level);
    hero["level_experience_end"] = level < lastLevel ? Value(ExperienceFor(hero, level + 1)) : Value();
}

/// Returns the record of a hero whom the player doesn't have yet. The hero is already "unlocked", so that the player
/// can hire them with enough shards.
DictionaryRef RecordOfUnhiredHero(int heroType) {
    // Until the hero is hired, "rank_shards_end" is the number of shards for rank 1, which is the
    // price of hiring. Hire then moves it on to rank 2 through SetRank.
    const DictionaryRef hero{{"hero_type", heroType},  {"active", false},
                             {"unlocked", true},       {"hero_tier", 1},
                             {"hero_rank", 1},         {"shards", 0},
                             {"rank_shards_start", 0}, {"rank_shards_end", ShardsFor(heroType, 1)},
                             {"defending", false},     {"row_version", 0},
                             {"experience", 0}};
    // Needs the type, tier and experience from above. The maximum health in turn needs the level
    // that this sets.
    UpdateLevel(hero);
    hero["health"] = MaxHealthOf(hero);
    return hero;
}

// Returns a reference into the record, so a change to it changes the player's shards. Adds the
// record if necessary, since players can get shards of heroes whom they haven't hired.
Value& ShardsOf(const Player& player, int heroType) {
    return FindOrAddHero(player, heroType)["shards"];
}

std::string NameOfShards(int heroType) {
    return Format("{0} Pops", World::RequireRow("hero", heroType).Get("name"));
}

// The returned function keeps only the pointer, so the key must outlive it. String literals do.
PrerequisiteFunction MemberOfHero(const char* key) {
    return [key](const Player& player, const std::string& id) { return player.Row(heroesKey, id).Get(key); };
}

/// Adds health to a hero. If the hero is being healed, this also changes the health that they will have afterwards.
void ChangeHealth(const Player& player, const DictionaryRef& hero, int change) {
    // With 700 health and healing up to 1000, a change of 50 gives 750 and 1050, so healing still
    // restores 300. Nothing is limited here; callers must pass a change that keeps the health in
    // range.
    hero["health"] = hero.At("health").As<int>() + change;
    const Value& heal = player.Row(healsKey, hero.At("hero_type").As<int>());
    if (!heal.IsNull())
        heal.AsDictionary().Set("expected_value", heal.Get("expected_value").As<int>() + change);
}

/// Sets a member on which the hero's level depends, and updates the level and the health.
void SetAndUpdateLevel(const Player& player, const DictionaryRef& hero, const char* key, int64_t value) {
    // Must be read before the member changes, because it depends on the tier and the level. If the
    // maximum rises from 1000 to 1100, a hero with 600 health gets 700 and still lacks 400.
    const int previousMaxHealth = MaxHealthOf(hero);
    hero[key] = value;
    UpdateLevel(hero);
    ChangeHealth(player, hero, MaxHealthOf(hero) - previousMaxHealth);
}

/// Returns by how much the player's heroes increase an attribute. Leaves out increases that count only for the hero who
/// brings them.
float AttributeOfHeroes(const Player& player, const std::string& attribute) {
    float sum = 0;
    for (const auto& [heroType, hero] : player.Rows(heroesKey)) {
        // The records include heroes whom the player hasn't hired, and these give no bonus.
        if (!IsHired(hero))
            continue;
        const Value& bonusOfTier = TierRowOf(hero.AsDictionary()).Get("attribute_curves").Get(attribute);
        if (bonusOfTier.Get("is_global").AsOr(false))
            sum += bonusOfTier.Get("addition").As<float>();
        const Value& ranksOfHero = World::RequireRow("hero_ranks", std::stoi(heroType));
        // Only the row of the current rank counts. Abilities of lower ranks have an effect only if
        // this row lists them as well.
        const Value& rank = ranksOfHero.Get(hero.Get("hero_rank").ToString());
        for (const Value& abilityId : rank.Get("abilities").AsOrDefault<ListRef>()) {
            const Value& ability = World::RequireRow("hero_abilities", abilityId.As<int>());
            if (ability.Get("is_global").AsOr(false))
                sum += ability.Get("attributes").Get(attribute).AsOrDefault<float>();
        }
    }
    return sum;
}

const Feature feature([](Game& game) {
    // Granting a hero whom the player already has changes nothing, except that a hero without a
    // bedroom moves into a free one.
    const auto grantHero = [](const Player& player, const Reward& reward) { HireWithBedroom(player, reward.id); };
    game.AddMember({.key = heroesKey});
    game.AddMember({.key = "hero_tier_timer"});
    game.AddMember({.key = healsKey});
    game.AddAttributeSource(AttributeOfHeroes);
    game.AddReward(RewardType::HeroShards, {.ownedAmount = ShardsOf, .nameOf = NameOfShards});
    game.AddReward(RewardType::Hero, {.grant = grantHero});
    game.AddReward(RewardType::HeroUnlock, {.grant = grantHero});
    game.AddPrerequisite("hero_levels", MemberOfHero("level"));
    game.AddPrerequisite("hero_tiers", MemberOfHero("hero_tier"));
    game.AddPrerequisite("hero_ranks", MemberOfHero("hero_rank"));
    game.AddPrerequisite("hero_shards", MemberOfHero("shards"));
    game.AddPrerequisite("hero_post", MemberOfHero("post_id"));
});

} // namespace

// An existing record is never replaced. Callers write to the returned dictionary to change the
// player's hero.
DictionaryRef FindOrAddHero(const Player& player, int heroType) {
    const DictionaryRef heroes = player.Rows(heroesKey);
    const std::string id = ToText(heroType);
    const bool isUnknown = heroes.Get(id).IsNull();
    if (isUnknown)
        heroes.Set(id, RecordOfUnhiredHero(heroType));
    return heroes.At(id).AsDictionary();
}

bool IsHired(const Value& hero) {
    return hero.Get("active").AsOr(false);
}

// Unlike FindOrAddHero, this adds no record, so a refused call leaves the heroes as they were.
DictionaryRef HiredHero(const Call& call, const Player& player) {
    const Value& hero = player.Row(heroesKey, call.Int("hero_type"));
    if (!IsHired(hero))
        throw Refusal("This Razeze doesn't live with you yet.");
    return hero.AsDictionary();
}

const Value& TierRow(const DictionaryRef& hero, int tier) {
    return World::RequireRow("hero_tiers", hero.At("hero_type").As<int>()).Get(ToText(tier));
}

// Adds the fixed value of the tier to the value of the level: 500 for the tier and 240 for the
// level give 740. The hero's "level" must therefore be up to date.
int StatOf(const DictionaryRef& hero, const char* name) {
    const Value& stat = World::RequireRow("hero_level_stats", hero.At("hero_type").As<int>()).Get(name);
    const Value& curve = World::RequireRow("attribute_curves", stat.Get("stat_curve_id").As<int>());
    return TierRowOf(hero).Get("tier_stats").Get(name).Get("value").As<int>() +
           curve.Get("levels").Get(hero.At("level").ToString()).As<int>();
}

int MaxHealthOf(const DictionaryRef& hero) {
    return StatOf(hero, "max_health");
}

int64_t ExperienceToLastLevelOfTier(const DictionaryRef& hero) {
    return ExperienceFor(hero, TierRowOf(hero).Get("max_level").As<int>()) - hero.At("experience").As<int64_t>();
}

void Hire(const Player& player, int heroType) {
    const DictionaryRef hero = FindOrAddHero(player, heroType);
    const bool isAlreadyHired = hero.At("active").As<bool>();
    // Without this return, a second call would set the hero's rank back to 1 and add their
    // furniture again.
    if (isAlreadyHired)
        return;
    hero["active"] = true;
    hero["unlocked"] = true;
    // With fewer shards than hiring needs, clients would compute a negative progress to the next rank.
    hero["shards"] = std::max(hero.At("shards").As<int>(), ShardsFor(heroType, 1).As<int>());
    SetRank(hero, 1); // Also sets how many shards the next rank needs.
    AddMissingBedrooms(player);
    for (const Value& equipmentId : World::Setting("belongings").Get(ToText(heroType)).AsOrDefault<ListRef>())
        PlaceInRequiredSlot(AddFurniture(player, equipmentId.As<int>()), heroType);
}

void HireWithBedroom(const Player& player, int heroType) {
    Hire(player, heroType);
    const DictionaryRef hero = FindOrAddHero(player, heroType);
    if (!hero.Get("post_id").IsNull())
        return;
    hero["post_id"] = FindFreeBedroom(player);
    const bool hasBedroom = !hero.At("post_id").IsNull();
    hero["defending"] = hasBedroom; // A hero without a bedroom can't defend the home.
}

// If rank 2 needs 30 shards and rank 3 needs 80, rank 2 gives a start of 30 and an end of 80. At
// the highest rank the end is null. StatOf doesn't use the rank, so the health needs no update.
void SetRank(const DictionaryRef& hero, int rank) {
    const int heroType = hero.At("hero_type").As<int>();
    hero["hero_rank"] = rank;
    hero["rank_shards_start"] = ShardsFor(heroType, rank);
    hero["rank_shards_end"] = ShardsFor(heroType, rank + 1);
}

void SetExperience(const Player& player, const DictionaryRef& hero, int64_t experience) {
    SetAndUpdateLevel(player, hero, "experience", experience);
}

// The level may rise at once if the hero has gathered more experience than the previous tier could
// use.
void SetTier(const Player& player, const DictionaryRef& hero, int tier) {
    SetAndUpdateLevel(player, hero, "hero_tier", tier);
}

void ReduceHealth(const Player& player, const DictionaryRef& hero, int loss) {
    // A loss of 500 at 300 health counts as 300. Healing up to 900 then ends at 600, so it still
    // restores 600.
    ChangeHealth(player, hero, -std::min(loss, hero.At("health").As<int>()));
}

void SetHeroLevel(const Player& player, int heroType, int level) {
    const DictionaryRef hero = FindOrAddHero(player, heroType);
    // Only the experience is set from the parameter. UpdateLevel derives the level from it, which
    // keeps the level and its two thresholds consistent.
    hero["experience"] = ExperienceFor(hero, level);
    UpdateLevel(hero);
    hero["health"] = MaxHealthOf(hero);
}

} // namespace LocalServer
