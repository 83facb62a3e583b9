#pragma once

#include "game/common/badges/abstract_badge_data_source.h"
#include "game/equipment/records/equipment_types.h"

namespace Pellory {

/// Base of the badges on the furniture of heroes or of rooms. They count 0 or 1, and stay dark until
/// the player has a land for a hero.
class AbstractEquipmentBadgeDataSource : public AbstractBadgeDataSource {
public:
    static void Describe(Fields<AbstractEquipmentBadgeDataSource>& fields);

    EntityType equipmentEntityType = EntityType::Unknown;

protected:
    bool CanObserve() const override;
    void UpdateBadgeCount() final;

    virtual bool IsLit() const = 0;
};

/// Lights while an unworn piece could fill an empty slot.
class EquippableEquipmentBadgeDataSource : public AbstractEquipmentBadgeDataSource {
private:
    void Observe() override;
    bool IsLit() const override;
};

/// Lights while there is a piece or a product that the player has not looked at.
class UnviewedEquipmentBadgeDataSource : public AbstractEquipmentBadgeDataSource {
private:
    void Observe() override;
    bool IsLit() const override;
};

} // namespace Pellory
