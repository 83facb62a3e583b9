/*
 * Copies a player's hero record, and binds the members of the full record and of the shorter
 * summary to named data fields. The summary has no progress, shard or location members, but
 * carries the displayed asset and the stats as ready values.
 */
#include "game/heroes/records/user_hero.h"

#include "runtime/fields.h"

namespace Pellory {

Ref<UserHero> UserHero::DeepCopy(const UserHero& other) {
    // The members are plain values and optionals, so the copy constructor is enough to make the
    // copy independent. A member that refers to another object would be shared between both
    // records.
    const auto copy = New<UserHero>(other);
    copy->unlocked = false;
    return copy;
}

// Five members are optionals, whose absence has a meaning of its own: a hero without location_type
// is at home, which differs from a location type of 0.
void UserHero::Describe(Fields<UserHero>& fields) {
    fields.Add("active", &UserHero::active)
        .Add("unlocked", &UserHero::unlocked)
        .Add("hero_type", &UserHero::heroType)
        .Add("hero_tier", &UserHero::heroTier)
        .Add("hero_rank", &UserHero::heroRank)
        .Add("level", &UserHero::level)
        .Add("experience", &UserHero::experience)
        .Add("level_experience_start", &UserHero::levelExperienceStart)
        .Add("level_experience_end", &UserHero::levelExperienceEnd)
        .Add("shards", &UserHero::shards)
        .Add("rank_shards_start", &UserHero::rankShardsStart)
        .Add("rank_shards_end", &UserHero::rankShardsEnd)
        .Add("relics_filled", &UserHero::relicsFilled)
        .Add("location_type", &UserHero::locationType)
        .Add("location_id", &UserHero::locationId)
        .Add("defending", &UserHero::defending)
        .Add("post_id", &UserHero::postId)
        .Add("health", &UserHero::health)
        .Add("stamina", &UserHero::stamina)
        .Add("row_version", &UserHero::rowVersion);
}

void UserHeroShallow::Describe(Fields<UserHeroShallow>& fields) {
    fields.Add("hero_type", &UserHeroShallow::heroType)
        .Add("health", &UserHeroShallow::health)
        .Add("stamina", &UserHeroShallow::stamina)
        .Add("level", &UserHeroShallow::level)
        .Add("hero_tier", &UserHeroShallow::heroTier)
        .Add("hero_rank", &UserHeroShallow::heroRank)
        .Add("displayed_asset", &UserHeroShallow::displayedAsset)
        .Add("stats_map", &UserHeroShallow::statsMap);
}

} // namespace Pellory
