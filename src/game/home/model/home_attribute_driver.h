#pragma once

#include "game/common/attributes/attribute_driver.h"

namespace Pellory {

class CityStore;

/// Writes what the built rooms grant at their levels as one attribute source.
class HomeAttributeDriver : public AttributeDriver<CityStore> {
public:
    explicit HomeAttributeDriver(CityStore& store);

private:
    void Setup() override;
    void WriteSources() override;
};

class CityAttributeUtils {
public:
    static constexpr std::array LAND_NONGLOBAL_SOURCE_TYPES{AttributeSourceType::SOURCE_TYPE_EQUIPMENT_LAND};

    /// Counts the global sources and that land's own.
    static AttributeSourceFilter GetAttributeSourceFilterFn(int64_t landId);
};

} // namespace Pellory
