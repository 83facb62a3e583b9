#include "localserver/heroes/heroes.h"

#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "runtime/format.h"

namespace LocalServer {
namespace {

constexpr const char* heroesKey = "user_heroes";

/// The shards that a rank takes in all, or null above the last one.
const Value& ShardsFor(int heroType, int rank) {
    return World::Row("hero_ranks", heroType).Get(ToText(rank)).Get("shards_required");
}

const Value& TierOf(const ValueDictionary& hero) {
    return World::Row("hero_tiers", hero.At("hero_type").As<int>()).Get(hero.At("hero_tier").ToString());
}

int MaxHealthOf(const ValueDictionary& hero) {
    const Value& stat = World::Row("hero_level_stats", hero.At("hero_type").As<int>()).Get("max_health");
    const Value& curve = World::Row("attribute_curves", stat.Get("stat_curve_id").As<int>());
    return TierOf(hero).Get("tier_stats").Get("max_health").Get("value").As<int>() +
           curve.Get("levels").Get(hero.At("level").ToString()).As<int>();
}

/// There is no end at the tier's last level.
void WriteLevel(const ValueDictionary& hero, int level) {
    const Value& tier = TierOf(hero);
    const Value& levels = World::Row("hero_level_curves", tier.Get("level_curve_id").As<int>()).Get("levels");
    const Value& start = levels.Get(ToText(level)).Get("experience_required");
    const bool isLast = tier.Get("max_level") == Value(level);
    hero["level"] = level;
    hero["experience"] = start;
    hero["level_experience_start"] = start;
    hero["level_experience_end"] = isLast ? Value() : levels.Get(ToText(level + 1)).Get("experience_required");
    hero["health"] = MaxHealthOf(hero);
}

ValueDictionary Stranger(int heroType) {
    const ValueDictionary hero{{"hero_type", heroType},  {"active", false},
                               {"unlocked", true},       {"hero_tier", 1},
                               {"hero_rank", 1},         {"shards", 0},
                               {"rank_shards_start", 0}, {"rank_shards_end", ShardsFor(heroType, 1)},
                               {"defending", false},     {"row_version", 0}};
    WriteLevel(hero, 1);
    return hero;
}

Value& ShardsOf(const Player& player, int heroType) {
    return RecordOfHero(player, heroType)["shards"];
}

std::string NameOfShards(int heroType) {
    return Format("shards of {0}", World::Row("hero", heroType).Get("name"));
}

PrerequisiteValue Member(const char* key) {
    return [key](const Player& player, const std::string& id) { return player.Row(heroesKey, id).Get(key); };
}

const Feature feature([](Game& game) {
    const auto hire = [](const Player& player, const Reward& reward) { Hire(player, reward.id); };
    game.AddMember({.key = heroesKey});
    game.AddReward(RewardType::HeroShards, {.holding = ShardsOf, .nameOf = NameOfShards});
    game.AddReward(RewardType::Hero, {.grant = hire});
    game.AddReward(RewardType::HeroUnlock, {.grant = hire});
    game.AddPrerequisite("hero_levels", Member("level"));
    game.AddPrerequisite("hero_tiers", Member("hero_tier"));
    game.AddPrerequisite("hero_ranks", Member("hero_rank"));
    game.AddPrerequisite("hero_shards", Member("shards"));
    game.AddPrerequisite("hero_post", Member("post_id"));
});

} // namespace

ValueDictionary RecordOfHero(const Player& player, int heroType) {
    const ValueDictionary heroes = player.Rows(heroesKey);
    const std::string id = ToText(heroType);
    if (heroes.Get(id).IsNull())
        heroes.Set(id, Stranger(heroType));
    return heroes.At(id).AsDictionary();
}

void Hire(const Player& player, int heroType) {
    const ValueDictionary hero = RecordOfHero(player, heroType);
    if (hero.At("active").As<bool>())
        return;
    hero["active"] = true;
    hero["unlocked"] = true;
    hero["shards"] = std::max(hero.At("shards").As<int>(), ShardsFor(heroType, 1).As<int>());
    hero["rank_shards_start"] = ShardsFor(heroType, 1);
    hero["rank_shards_end"] = ShardsFor(heroType, 2);
}

void SetHeroLevel(const Player& player, int heroType, int level) {
    WriteLevel(RecordOfHero(player, heroType), level);
}

} // namespace LocalServer
