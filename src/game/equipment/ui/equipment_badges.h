#pragma once

#include "game/equipment/model/equipment_types.h"
#include "game/services/badges/abstract_badge_data_source.h"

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
