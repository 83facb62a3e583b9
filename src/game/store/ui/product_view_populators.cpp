/*
 * Turns the rewards of one product into the widget data of its view, with one populator for a
 * single reward, one for a grid of rewards and one for a hero. Each overrides `PopulateRewards`,
 * which reads `Product()` from the shared base class and writes entries into `widgetData`. The
 * single-reward and hero populators describe only the first deliverable reward, while the grid
 * receives the whole list. The hero populator also has a configurable field and a callback that
 * opens the details of an ability. The registration at the end adds all three to the type
 * registry.
 */
#include "engine/data/type_registry.h"
#include "game/common/records/reward_description.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/ui/prerequisites/attribute_widget_data_factory.h"
#include "game/common/ui/rewards/reward_grid_populators.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/records/user_hero.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/research/records/requirement.h"
#include "game/store/model/abstract_product_details_extension.h"
#include "game/store/model/product_reward_utils.h"
#include "game/store/ui/products_view_populator_base.h"
#include "runtime/fields.h"
#include "runtime/text.h"

namespace Pellory {
namespace {

/// Fills the view of a product that contains a single reward, such as an item, an avatar, or a perk with its
/// attributes.
class SingleItemProductViewPopulator final : public ProductsViewPopulatorBase {
protected:
    void PopulateRewards() override;

private:
    void PopulatePicturesIfAvatar();
    void PopulateAttributes(const RewardDescription& perk);
};

/// Fills the view of a product that may contain several rewards.
class MultiItemProductViewPopulator final : public ProductsViewPopulatorBase {
protected:
    void PopulateRewards() override;
};

/// Fills the view of a product that contains a hero. Shows the level, stats and abilities with which the hero joins the
/// player.
class RazezeItemProductViewPopulator final : public ProductsViewPopulatorBase {
public:
    static void Describe(Fields<RazezeItemProductViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void PopulateRewards() override;

private:
    // The view that the "on_ability_detail" callback opens. `Describe` exposes it under the name
    // "abilityDetail".
    std::string abilityDetailView;
};

using HeroRules = UserHeroExtension;

// Finds the level that a perk reward grants. The reward's count is the key of the level here, not
// a quantity: a reward with id 7 and count 3 means level 3 of requirement 7. The result is null if
// the table has no such requirement, so callers must check it.
Ref<RequirementLevel> LevelOf(const RewardDescription& perk) {
    const Ref<Requirement> requirement = TechTreeStore::Tables().requirements[perk.RewardId()];
    return requirement ? requirement->levels.Get(static_cast<int>(RewardDescriptionExtension::Count(perk))) : nullptr;
}

} // namespace

void SingleItemProductViewPopulator::PopulateRewards() {
    // These flags depend only on the product's style, so they are written even if there turns out
    // to be no reward to show.
    for (const char* flag : {"is_for_others", "hides_owned"})
        widgetData[flag] = AbstractProductDetailsExtension::HasStyleFlag(Product(), flag);
    const auto rewards = AbstractProductDetailsExtension::GetDeliverableRewardDescriptions(Product());
    if (rewards.empty())
        return;
    const RewardDescription& reward = *rewards.front();
    // This view shows each requirement as a perk.
    const bool isPerk = reward.rewardType == RewardType::REQUIREMENT;
    // A perk's count is its level, so it would be misleading as an amount to buy or own. These two
    // entries let the view hide the amounts, although both are still filled in below.
    widgetData["enable_you_own_amount"] = !isPerk;
    widgetData["hide_buy_amount"] = isPerk;
    widgetData["reward_amount"] = ProductRewardUtils::FormatCount(RewardDescriptionExtension::Count(reward));
    widgetData["reward_you_own_amount"] = ICloneableRewardInfoExtensions::GetOwnedAmount(reward);
    widgetData["owned_reward_img"] = ProductRewardUtils::IconOf(reward);
    PopulatePicturesIfAvatar();
    // This is the result for rewards that aren't perks. For a perk, `PopulateAttributes` replaces
    // it.
    widgetData["has_attributes_list"] = false;
    if (isPerk)
        PopulateAttributes(reward);
}

// The product's name decides whether this is an avatar, but the addresses are derived from its
// picture. For other products both addresses are set to null. A picture name without "_" also
// gives a null background, because the second part is missing.
void SingleItemProductViewPopulator::PopulatePicturesIfAvatar() {
    // For a picture "Avatar_Cat_Merged", the avatar alone is "Avatar_Cat_Half", and its background is
    // "Avatar_Cat_BG_Half".
    const std::string& picture = Product().titleAsset;
    const bool isAvatar = Contains(Product().productName, "Avatar");
    const std::vector<std::string> parts = Split(picture, "_");
    widgetData["is_avatar_product"] = isAvatar;
    widgetData["full_avatar_image_address"] = isAvatar ? Value(ReplaceAll(picture, "Merged", "Half")) : Value();
    widgetData["avatar_bg_image_address"] =
        isAvatar && parts.size() > 1 ? Value(Join(std::vector{parts[0], parts[1], std::string("BG_Half")}, "_"))
                                     : Value();
}

void SingleItemProductViewPopulator::PopulateAttributes(const RewardDescription& perk) {
    const Ref<RequirementLevel> level = LevelOf(perk);
    // A perk without a known level gets an empty list, which turns "has_attributes_list" off
    // below.
    const ListRef attributes =
        AttributeWidgetDataFactory::PopulateAttributeList(level ? level->attributes : AttributeValues());
    widgetData["attribute_list"] = attributes;
    widgetData["has_attributes_list"] = !attributes.IsEmpty();
}

void MultiItemProductViewPopulator::PopulateRewards() {
    widgetData["reward_grid"] = RewardDescriptionGridChildPopulator::PopulateWidgetData(
        AbstractProductDetailsExtension::GetDeliverableRewardDescriptions(Product()));
}

void RazezeItemProductViewPopulator::Describe(Fields<RazezeItemProductViewPopulator>& fields) {
    // `Inherit` keeps the base class's fields. The registered name differs from that of the
    // member, so renaming the member doesn't change it.
    fields.Inherit<ProductsViewPopulatorBase>().Add("abilityDetail",
                                                    &RazezeItemProductViewPopulator::abilityDetailView);
}

void RazezeItemProductViewPopulator::RuntimeInitialize() {
    // This override replaces the base class's setup, so it has to call it explicitly.
    ProductsViewPopulatorBase::RuntimeInitialize();
    // The lambda reads `abilityDetailView` when it is called, not when it is registered.
    AddCallback("on_ability_detail", [this](const ListRef& params) {
        HeroWidgetDataFactory::ViewHeroAbilityPopup(params, *GetViewController(), abilityDetailView);
    });
}

void RazezeItemProductViewPopulator::PopulateRewards() {
    // This view is only opened for products whose only visible reward is a hero.
    const auto rewards = AbstractProductDetailsExtension::GetDeliverableRewardDescriptions(Product());
    if (rewards.empty())
        return;
    // This is the hero as the player will receive them, at the first level.
    const int heroType = rewards.front()->RewardId();
    // The preview is built from the hero type alone, so the reward's count has no influence on the
    // level shown.
    const Ref<UserHero> hero = HeroRules::CreatePreviewUserHero(heroType);
    const Ref<Hero> record = HeroRules::GetHeroTechTree(*hero);
    const Ref<HeroTier> tier = HeroRules::GetHeroTier(*hero);
    // Both records are checked before the first entry is written, so a missing one can't leave the
    // view half filled.
    if (!record || !tier)
        return;
    widgetData["roomy_level"] = hero->level;
    widgetData["enable_value_roomy_lock"] = !hero->active;
    widgetData["roomy_name"] = tier->name;
    widgetData["roomy_img"] = tier->displayedAsset;
    widgetData["roomy_level_cap"] = tier->maxLevel;
    widgetData["roomy_star_tier"] = HeroWidgetDataFactory::PopulateStarLevel(tier->heroTier);
    HeroWidgetDataFactory::PopulateHeroTagData(widgetData, *record);
    // The order matters if the style has a key that is also written here: the stats and abilities
    // below replace the style's value.
    record->style.CopyTo(widgetData);

    // Equipment is left out both here and in "power_number", so that the total and the single
    // stats have the same basis.
    const HeroStatValues stats = HeroRules::GetAllStats(*hero, /*includeEquipmentSources=*/false);
    widgetData["fit_number"] = stats.At(AbstractHeroStats::FITNESS);
    widgetData["wits_number"] = stats.At(AbstractHeroStats::WITS);
    widgetData["charm_number"] = stats.At(AbstractHeroStats::CHARM);
    widgetData["luck_number"] = stats.At(AbstractHeroStats::LUCK);
    widgetData["style_number"] = stats.At(AbstractHeroStats::STYLE);
    widgetData["health_number"] = stats.At(AbstractHeroStats::MAX_HEALTH);
    widgetData["carry_number"] = stats.At(AbstractHeroStats::CARRY);
    widgetData["power_number"] = HeroRules::GetTotalInfluenceStat(*hero, /*includeEquipmentSources=*/false);

    // `const` only fixes the reference. The list itself starts empty and is filled by the call
    // below.
    const ListRef abilitiesOfAllTiers;
    HeroWidgetDataFactory::PopulateHeroAbilityIconList(abilitiesOfAllTiers, hero->heroType, hero->heroTier,
                                                       hero->heroRank, /*locked=*/true, /*getAll=*/true);
    widgetData["abilities"] = abilitiesOfAllTiers;
}

// The classes are in an unnamed namespace, so other source files can't refer to them by name. A
// new populator in this namespace needs its own `Add` here to be in the registry.
const Registration productViewPopulators([](TypeRegistry& types) {
    types.Add<SingleItemProductViewPopulator>()
        .Add<MultiItemProductViewPopulator>()
        .Add<RazezeItemProductViewPopulator>();
});

} // namespace Pellory
