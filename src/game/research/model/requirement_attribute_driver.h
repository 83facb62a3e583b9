#pragma once

#include "game/common/attributes/attribute_driver.h"

namespace Pellory {

class RequirementStore;

/// Writes one attribute source with the attributes of all requirement levels that the player holds and that have not
/// expired. Only the current level of a requirement counts, not the levels below it.
class RequirementAttributeDriver : public AttributeDriver<RequirementStore> {
public:
    explicit RequirementAttributeDriver(RequirementStore& store) : AttributeDriver(store) {}

private:
    void Setup() override;
    void WriteSources() override;
};

} // namespace Pellory
