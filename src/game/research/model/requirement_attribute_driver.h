#pragma once

#include "game/common/attributes/attribute_driver.h"

namespace Pellory {

class RequirementStore;

/// Updates the `AttributeStore` with the attributes that the player's requirements grant. Only the current level of
/// each requirement counts, and only until it expires.
class RequirementAttributeDriver : public AttributeDriver<RequirementStore> {
public:
    explicit RequirementAttributeDriver(RequirementStore& store) : AttributeDriver(store) {}

private:
    void Setup() override;
    void WriteSources() override;
};

} // namespace Pellory
