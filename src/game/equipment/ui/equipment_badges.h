#pragma once

#include "game/common/badges/abstract_badge_data_source.h"
#include "game/equipment/records/equipment_types.h"

namespace Pellory {

/// Base of the badges for the furniture of heroes, and of those for the furniture of rooms. A badge shows either 0 or
/// 1. It always shows 0 until the player has a land where a hero can live.
class AbstractEquipmentBadgeDataSource : public AbstractBadgeDataSource {
public:
    static void Describe(Fields<AbstractEquipmentBadgeDataSource>& fields);

    EntityType equipmentEntityType = EntityType::Unknown;

protected:
    bool CanObserve() const override;
    void UpdateBadgeCount() final;

    virtual bool ShouldShowBadge() const = 0;
};

/// Shows 1 while a hero or room has an empty slot, and the player owns an unequipped piece that is made for this slot.
class EquippableEquipmentBadgeDataSource : public AbstractEquipmentBadgeDataSource {
private:
    void Observe() override;
    bool ShouldShowBadge() const override;
};

/// Shows 1 while there is furniture that the player hasn't viewed yet: a new piece of their own, or a product on sale.
class UnviewedEquipmentBadgeDataSource : public AbstractEquipmentBadgeDataSource {
private:
    void Observe() override;
    bool ShouldShowBadge() const override;
};

} // namespace Pellory
