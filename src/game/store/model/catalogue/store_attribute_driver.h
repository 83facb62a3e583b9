#pragma once

#include "game/common/attributes/attribute_driver.h"

namespace Pellory {

class StoreStore;

/// Updates the `AttributeStore` with the attributes that the player's active subscriptions grant.
class StoreAttributeDriver : public AttributeDriver<StoreStore> {
public:
    explicit StoreAttributeDriver(StoreStore& store);

private:
    void Setup() override;
    void WriteSources() override;
    void ScheduleNextExpiryUpdate();
};

} // namespace Pellory
