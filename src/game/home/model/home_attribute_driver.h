#pragma once

#include "game/common/attributes/attribute_driver.h"

namespace Pellory {

class CityStore;

/// Updates the `AttributeStore` with the attributes that the built rooms grant.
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

    /// Returns a filter for attribute queries about one land. It selects the sources that affect the player as a whole,
    /// and the land's furniture.
    static AttributeSourceFilter GetAttributeSourceFilterFn(int64_t landId);
};

} // namespace Pellory
