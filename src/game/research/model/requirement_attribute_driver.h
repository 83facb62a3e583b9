#pragma once

#include "game/common/attributes/attribute_driver.h"

namespace Pellory {

class RequirementStore;

/// Provides one attribute source for all requirements. It contains the attributes of the levels that the player holds,
/// except expired ones. Only the current level of a requirement counts, not the levels below it.
class RequirementAttributeDriver : public AttributeDriver<RequirementStore> {
public:
    explicit RequirementAttributeDriver(RequirementStore& store) : AttributeDriver(store) {}

private:
    void Setup() override;
    void WriteSources() override;
};

} // namespace Pellory
