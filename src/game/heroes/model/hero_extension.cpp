/*
 * Looks up display texts, asset addresses, tiers, healing costs and tags for a hero type. The
 * texts come from the first tier, the asset addresses mostly from the `style` values of the hero's
 * record, and costs and equipment slots from other tables, found through ids in that record. No
 * results are kept here, so each call reads the tables again.
 */
#include "game/heroes/model/hero_extension.h"

#include "foundation/collections/dictionary_extension.h"
#include "foundation/logging/logging.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/hero_tier.h"
#include "runtime/sort.h"

#include <tuple>

namespace Pellory {
namespace {

// `textField` selects the field to read, so the getters for name, avatar and displayed asset share
// one check for a hero without tiers.
std::string TextOfFirstTier(const Hero& hero, std::string HeroTier::* textField) {
    const Ref<HeroTier> firstTier = DictionaryExtension::AnyValue(TechTreeStore::Tables().heroTiers[hero.heroType]);
    return firstTier ? (*firstTier).*textField : "";
}

} // namespace

Ref<Hero> HeroExtension::GetHero(int heroType) {
    // The lookup also gives null while `TechTreeStore::TryTables` has no tables, and the same
    // error is logged then.
    const Ref<Hero> hero = HeroService::GetHeroTechTree(heroType);
    if (!hero)
        Logging::LogError("Missing Hero: {0}", heroType);
    return hero;
}

std::string HeroExtension::GetName(const Hero& hero) {
    return TextOfFirstTier(hero, &HeroTier::name);
}

std::string HeroExtension::GetAvatar(const Hero& hero) {
    return TextOfFirstTier(hero, &HeroTier::avatarAsset);
}

std::string HeroExtension::GetDisplayAsset(const Hero& hero) {
    return TextOfFirstTier(hero, &HeroTier::displayedAsset);
}

std::string HeroExtension::GetPinAsset(const Hero& hero) {
    return hero.style.Get(STYLE_KEY_PIN).ToString();
}

std::string HeroExtension::GetPinOrDefault(const Ref<Hero>& hero) {
    // A null hero and a hero without a pin both end up as an empty text here, so a single test
    // covers both.
    const std::string pin = hero ? GetPinAsset(*hero) : "";
    return pin.empty() ? UserHeroExtension::DEFAULT_RAZEZE_PIN : pin;
}

std::string HeroExtension::GetHalfAsset(const Hero& hero) {
    return hero.style.Get(STYLE_KEY_HALF).ToString();
}

std::string HeroExtension::GetBackgroundAsset(const Hero& hero) {
    return hero.style.Get(STYLE_KEY_BACKGROUND_ADDRESS).ToString();
}

// The result is empty if the style value isn't a text, so the caller picks the fallback.
std::optional<std::string> HeroExtension::GetRewardCharacterAsset(const Hero& hero) {
    return hero.style.Get(STYLE_KEY_REWARD_CHARACTER).TryAs<std::string>();
}

std::optional<std::string> HeroExtension::GetInteriorCharacterAsset(const Hero& hero) {
    return hero.style.Get(STYLE_KEY_INTERIOR_CHARACTER).TryAs<std::string>();
}

std::optional<std::string> HeroExtension::GetShardAddress(const Hero& hero) {
    return hero.style.Get(STYLE_KEY_SHARD_ADDRESS).TryAs<std::string>();
}

Ref<HeroTier> HeroExtension::GetMaxTier(const Hero& hero) {
    Ref<HeroTier> highest;
    // Compares the tier numbers in the records, so the order of the table doesn't matter. With
    // tiers 1, 2 and 3, of which 3 is inactive, the result is tier 2.
    for (const auto& [tierNumber, tier] : TechTreeStore::Tables().heroTiers[hero.heroType]) {
        if (IsActiveRow(tier) && (!highest || tier->heroTier > highest->heroTier))
            highest = tier;
    }
    return highest;
}

std::optional<std::vector<Ref<HeroHealCost>>> HeroExtension::GetHeroHealCosts(const Hero& hero) {
    // No id means free healing. This differs from an empty list, which results if there is an id
    // but no active cost.
    if (hero.heroHealCostId.empty())
        return std::nullopt;
    std::vector<Ref<HeroHealCost>> costs = TechTreeStore::Tables().heroHealCosts[hero.heroHealCostId];
    // `costs` is a copy of the list, so removing entries leaves the tables as they are.
    std::erase_if(costs, std::not_fn(&IsActiveRow<HeroHealCost>));
    return costs;
}

const Dictionary<std::string, Ref<EquipmentSlotItemView>>& HeroExtension::GetEquipmentSlotGroup(const Hero& hero) {
    return TechTreeStore::Tables().equipmentSlotGroups[hero.equipmentSlotGroupId];
}

DictionaryRef HeroExtension::GetHeroTagsContext(const Hero& hero) {
    const DictionaryRef context;
    // A tag "x" becomes the key "self_tag_x" with the value true.
    for (const std::string& tag : hero.tags)
        context.Set("self_tag_" + tag, true);
    return context;
}

int HeroExtension::CompareTo(const Hero& hero, const Hero& other) {
    // `name` is the field of the hero's record, not the first tier's name that `GetName` returns.
    // The hero type comes last, so that two different types never count as equal.
    return Compare(std::tie(hero.rarity, hero.name, hero.heroType), std::tie(other.rarity, other.name, other.heroType));
}

} // namespace Pellory
