#include "game/heroes/model/user_hero_extension.h"

#include "game/heroes/model/user_hero.h"
#include "runtime/sort.h"

#include <tuple>

namespace Pellory {

int64_t UserHeroExtension::GetExperienceProgress(const UserHero& hero) {
    return hero.experience - hero.levelExperienceStart;
}

std::optional<int64_t> UserHeroExtension::GetExperienceSpanForCurrentLevel(const UserHero& hero) {
    if (!hero.levelExperienceEnd)
        return std::nullopt;
    return *hero.levelExperienceEnd - hero.levelExperienceStart;
}

float UserHeroExtension::GetExperienceProgressPercentage(const UserHero& hero) {
    // The preview of a hero who is not hired has a span of 0.
    const int64_t span = GetExperienceSpanForCurrentLevel(hero).value_or(0);
    return span == 0 ? 0 : static_cast<float>(GetExperienceProgress(hero)) / static_cast<float>(span);
}

int UserHeroExtension::GetShardsAtCurrentRank(const UserHero& hero) {
    return hero.shards - hero.rankShardsStart;
}

bool UserHeroExtension::IsRelicSlotFilled(const UserHero& hero, int slotId) {
    return hero.active && slotId >= 1 && slotId <= 31 && (hero.relicsFilled & (1 << (slotId - 1))) != 0;
}

bool UserHeroExtension::IsHome(const UserHero& hero) {
    return hero.active && !hero.locationType && !hero.locationId;
}

bool UserHeroExtension::IsAway(const UserHero& hero) {
    return hero.active && hero.locationType && hero.locationId;
}

bool UserHeroExtension::IsPosted(const UserHero& hero) {
    return hero.active && hero.postId;
}

Ref<UserHero> UserHeroExtension::CopyWithOffset(const UserHero& hero, int tierOffset, int rankOffset, int levelOffset) {
    const Ref<UserHero> copy = UserHero::DeepCopy(hero);
    copy->heroTier += tierOffset;
    copy->heroRank += rankOffset;
    copy->level += levelOffset;
    return copy;
}

int UserHeroExtension::CompareByHeroType(const UserHero& first, const UserHero& second) {
    return Engine::Compare(first.heroType, second.heroType);
}

int UserHeroExtension::CompareByHeroLevel(const UserHero& first, const UserHero& second) {
    const int order = Engine::Compare(first.level, second.level);
    return order != 0 ? order : CompareByHeroType(first, second);
}

int UserHeroExtension::CompareByHeroTier(const UserHero& first, const UserHero& second) {
    const int order =
        Engine::Compare(std::tie(first.heroTier, first.heroRank), std::tie(second.heroTier, second.heroRank));
    return order != 0 ? order : CompareByHeroLevel(first, second);
}

} // namespace Pellory
