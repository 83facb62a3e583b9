#include "game/equipment/ui/equipment_badges.h"

#include "engine/data/type_registry.h"
#include "game/equipment/model/equipment_store.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/home/model/city_service.h"
#include "game/home/model/city_store.h"
#include "game/home/model/user_land_state_extension.h"
#include "runtime/fields.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Returns the types of all heroes who have a room or, for `EntityType::Land`, the ids of all lands that aren't for
/// heroes' rooms. The furniture in a hero's room belongs to the hero.
std::vector<int> WearerIds(EntityType entityType) {
    if (entityType == EntityType::Hero)
        return HeroStoreUtils::GetPostedHeroTypes();
    std::vector<int> ids;
    if (entityType == EntityType::Land) {
        for (const auto& [landId, land] : CityStore::Instance().userLands) {
            if (!UserLandStateExtension::IsPost(*land))
                ids.push_back(land->landId);
        }
    }
    return ids;
}

} // namespace

void AbstractEquipmentBadgeDataSource::Describe(Fields<AbstractEquipmentBadgeDataSource>& fields) {
    fields.Inherit<AbstractBadgeDataSource>().Add("equipmentEntityType",
                                                  &AbstractEquipmentBadgeDataSource::equipmentEntityType);
}

bool AbstractEquipmentBadgeDataSource::CanObserve() const {
    return EquipmentStore::TryInstance() != nullptr;
}

void AbstractEquipmentBadgeDataSource::UpdateBadgeCount() {
    const bool hasRoomForHero = !CityService::PostableUserLands().empty();
    SetCount(hasRoomForHero && ShouldShowBadge() ? 1 : 0);
}

void EquippableEquipmentBadgeDataSource::Observe() {
    EquipmentStore& store = EquipmentStore::Instance();
    // Observes the slots in addition to the unequipped pieces. When an equipped piece is sold, its slot becomes empty,
    // but `unequippedEquipmentObservable` doesn't notify its observers.
    Watch(store.unequippedEquipmentObservable, store.equippedSlotsByHeroType, store.equippedSlotsByLandId,
          CityStore::Instance().userLands, HeroStore::Instance().userHeroes);
}

bool EquippableEquipmentBadgeDataSource::ShouldShowBadge() const {
    return std::ranges::any_of(WearerIds(equipmentEntityType), [&](int id) {
        return EquipmentStore::Instance().ExistsEquipableEmptyEquipmentSlotsForEntity(equipmentEntityType, id);
    });
}

void UnviewedEquipmentBadgeDataSource::Observe() {
    EquipmentStore& store = EquipmentStore::Instance();
    Watch(store.unviewedEquipmentInstancesObservable, store.viewedEquipmentProductsObservable,
          CityStore::Instance().userLands);
}

bool UnviewedEquipmentBadgeDataSource::ShouldShowBadge() const {
    return EquipmentStore::Instance().ExistsUnviewedEquipmentForEntityType(equipmentEntityType);
}

const Registration equipmentBadges([](TypeRegistry& types) {
    types.Add<EquippableEquipmentBadgeDataSource>().Add<UnviewedEquipmentBadgeDataSource>();
});

} // namespace Pellory
