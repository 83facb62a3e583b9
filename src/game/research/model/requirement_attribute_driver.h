#pragma once

#include "game/common/attributes/attribute_driver.h"

namespace Pellory {

class RequirementStore;

/// Writes what the held, unexpired levels grant as one attribute source. Lower levels add nothing.
class RequirementAttributeDriver : public AttributeDriver<RequirementStore> {
public:
    explicit RequirementAttributeDriver(RequirementStore& store) : AttributeDriver(store) {}

private:
    void Setup() override;
    void WriteSources() override;
};

} // namespace Pellory
