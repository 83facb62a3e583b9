#include "game/heroes/model/hero_extension.h"

#include "game/heroes/model/hero.h"
#include "runtime/sort.h"

#include <tuple>

namespace Pellory {

std::string HeroExtension::GetPinAsset(const Hero& hero) {
    return hero.style.Get(STYLE_KEY_PIN).ToString();
}

std::string HeroExtension::GetHalfAsset(const Hero& hero) {
    return hero.style.Get(STYLE_KEY_HALF).ToString();
}

std::string HeroExtension::GetBackgroundAsset(const Hero& hero) {
    return hero.style.Get(STYLE_KEY_BACKGROUND_ADDRESS).ToString();
}

std::optional<std::string> HeroExtension::GetRewardCharacterAsset(const Hero& hero) {
    return hero.style.Get(STYLE_KEY_REWARD_CHARACTER).TryAs<std::string>();
}

std::optional<std::string> HeroExtension::GetInteriorCharacterAsset(const Hero& hero) {
    return hero.style.Get(STYLE_KEY_INTERIOR_CHARACTER).TryAs<std::string>();
}

std::optional<std::string> HeroExtension::GetShardAddress(const Hero& hero) {
    return hero.style.Get(STYLE_KEY_SHARD_ADDRESS).TryAs<std::string>();
}

ValueDictionary HeroExtension::GetHeroTagsContext(const Hero& hero) {
    const ValueDictionary context;
    for (const std::string& tag : hero.tags)
        context.Set("self_tag_" + tag, true);
    return context;
}

int HeroExtension::CompareTo(const Hero& hero, const Hero& other) {
    return Compare(std::tie(hero.rarity, hero.name, hero.heroType), std::tie(other.rarity, other.name, other.heroType));
}

} // namespace Pellory
