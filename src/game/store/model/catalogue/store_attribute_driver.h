#pragma once

#include "game/common/attributes/attribute_driver.h"

namespace Pellory {

class StoreStore;

/// Writes what the active subscriptions grant as one attribute source.
class StoreAttributeDriver : public AttributeDriver<StoreStore> {
public:
    explicit StoreAttributeDriver(StoreStore& store);

private:
    void Setup() override;
    void WriteSources() override;
    void AwaitNextExpiry();
};

} // namespace Pellory
