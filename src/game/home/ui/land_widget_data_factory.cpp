/*
 * Writes facts about a land and its hero into a dictionary that the caller owns, under the keys
 * that widgets read. The hero version first settles which hero to show, then adds the hero's keys
 * to those of `PopulateLandData`.
 */
#include "game/home/ui/land_widget_data_factory.h"

#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero_tier.h"
#include "game/home/model/user_land_state_extension.h"

namespace Pellory {
namespace {

// Rooms of the types `DEFENCE` and `HERO` count as bedrooms. A land without a building doesn't.
bool IsBedroom(const UserLandState& land) {
    const Ref<Building> building = UserLandStateExtension::GetBuilding(land);
    return building && (building->type == BuildingType::DEFENCE || building->type == BuildingType::HERO);
}

} // namespace

void LandWidgetDataFactory::PopulateLandData(const DictionaryRef& data, const UserLandState& land) {
    data["is_defence"] = UserLandStateExtension::IsDefence(land);
    data["room_level"] = land.buildingLevel.value_or(0);
}

void LandWidgetDataFactory::PopulateHeroLandData(const DictionaryRef& data, const UserLandState& land,
                                                 Ref<UserHero> hero) {
    if (!hero && IsBedroom(land))
        hero = GetResident(land);
    PopulateLandData(data, land);
    data["has_razeze"] = hero != nullptr;
    data["roomy_assigned"] = hero != nullptr;
    // Here -1 stands for no hero.
    data["roomy_level"] = hero ? hero->level : -1;
    data["roomy_away"] = hero && UserHeroExtension::IsAway(*hero);
    data["razeze_upgradable"] =
        hero && (UserHeroExtension::CanTierUp(*hero) || UserHeroExtension::CanUpgradeLevel(*hero));
    // Without a hero or tier, the name and picture keys are left as the caller had them.
    if (const Ref<HeroTier> tier = hero ? UserHeroExtension::GetHeroTier(*hero) : nullptr) {
        data["roomy_name"] = tier->name;
        data["roomy_img"] = tier->displayedAsset;
    }
}

Ref<UserHero> LandWidgetDataFactory::GetResident(const UserLandState& land) {
    // The result is null if nobody holds the post, or if the store lacks that hero.
    const std::optional<int> heroType = HeroStoreUtils::GetHeroTypeInPost(land.landId);
    return heroType ? HeroStore::Instance().userHeroes.Get(*heroType) : nullptr;
}

} // namespace Pellory
