#include "game/heroes/model/hero_store_utils.h"

#include "foundation/collections/versioned_lazy.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"

#include <map>

namespace Pellory {
namespace {

uint32_t HeroesVersion() {
    return HeroStore::Instance().userHeroes.TransactionCount();
}

Dictionary<int, Ref<UserHero>> PopulateHiredHeroes() {
    Dictionary<int, Ref<UserHero>> hired;
    for (const auto& [heroType, hero] : HeroStore::Instance().userHeroes) {
        if (hero->active && HeroService::IsHeroTypeValid(heroType))
            hired.Set(heroType, hero);
    }
    return hired;
}

std::map<int, int> PopulatePostedHeroes() {
    std::map<int, int> heroTypesByPost;
    for (const auto& [heroType, hero] : HeroStore::Instance().userHeroes) {
        if (hero->postId)
            heroTypesByPost[*hero->postId] = heroType;
    }
    return heroTypesByPost;
}

VersionedLazy<Dictionary<int, Ref<UserHero>>> hiredHeroes(&HeroesVersion, &PopulateHiredHeroes);
VersionedLazy<std::map<int, int>> postedHeroes(&HeroesVersion, &PopulatePostedHeroes);
const ResetOnRestart resetViews([] {
    hiredHeroes.Clear();
    postedHeroes.Clear();
});

} // namespace

const Dictionary<int, Ref<UserHero>>& HeroStoreUtils::GetHiredHeroes() {
    return hiredHeroes.GetValue();
}

std::vector<int> HeroStoreUtils::GetPostedHeroTypes() {
    std::vector<int> heroTypes;
    for (const auto& [postId, heroType] : postedHeroes.GetValue())
        heroTypes.push_back(heroType);
    return heroTypes;
}

std::optional<int> HeroStoreUtils::GetHeroTypeInPost(int postId) {
    const std::map<int, int>& posted = postedHeroes.GetValue();
    const auto found = posted.find(postId);
    return found == posted.end() ? std::nullopt : std::optional(found->second);
}

} // namespace Pellory
