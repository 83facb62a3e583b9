#pragma once

#include "game/common/attributes/attribute_driver.h"
#include "game/equipment/model/equipment_store.h"

namespace Pellory {

/// Writes what each hero and room wears as two attribute sources under its id: a global one and its own.
class EquipmentAttributeDriver : public AttributeDriver<EquipmentStore> {
public:
    explicit EquipmentAttributeDriver(EquipmentStore& store) : AttributeDriver(store) {}

    /// Nothing for what is neither a hero nor a land.
    static std::optional<AttributeSourceType> GetSourceType(EntityType entityType, bool isGlobal);
    static AttributeValues GetFloatifiedAttributes(const Dictionary<std::string, int64_t>& attributes);

private:
    void Setup() override;
    void OnUserEquipmentInstancesDiff(const Dictionary<int64_t, Ref<UserEquipmentInstance>>& oldInstances);
    void OnUserEquipmentAttributeUnlocksDiff(const Dictionary<int64_t, ReceivedAttributeUnlocks>& oldUnlocks);
    void WriteSources() override;
    /// Rewrites the sources of whoever wears, or wore, one of them. Any may be null.
    void OnEquipmentEntitiesUpdate(const std::vector<Ref<UserEquipmentInstance>>& pieces);
    void UpdateWithAttributes(EntityType entityType, int64_t entityId);
};

} // namespace Pellory
