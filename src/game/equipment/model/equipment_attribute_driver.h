#pragma once

#include "game/common/attributes/attribute_driver.h"
#include "game/equipment/model/equipment_store.h"

namespace Pellory {

/// Writes the attributes that equipped furniture grants into the `AttributeStore`. Each hero and room has two attribute
/// sources: one for attributes that affect the player as a whole, and one for its own attributes.
class EquipmentAttributeDriver : public AttributeDriver<EquipmentStore> {
public:
    explicit EquipmentAttributeDriver(EquipmentStore& store) : AttributeDriver(store) {}

    /// Returns the type of the attribute source for the furniture of a hero or a land, or null for any other entity
    /// type. Attributes that affect the player as a whole have a source of their own.
    static std::optional<AttributeSourceType> GetSourceType(EntityType entityType, bool isGlobal);
    static AttributeValues GetFloatifiedAttributes(const Dictionary<std::string, int64_t>& attributes);

private:
    void Setup() override;
    void OnUserEquipmentInstancesDiff(const Dictionary<int64_t, Ref<UserEquipmentInstance>>& previousPieces);
    void OnUserEquipmentAttributeUnlocksDiff(const Dictionary<int64_t, ReceivedAttributeUnlocks>& oldUnlocks);
    void WriteSources() override;
    /// Updates the attributes of each hero and room that uses one of the pieces. Null pieces are skipped. To update a
    /// hero or room that no longer uses a piece, pass the old record of the piece.
    void OnEquipmentEntitiesUpdate(const std::vector<Ref<UserEquipmentInstance>>& pieces);
    void WriteAttributesOf(EntityType entityType, int64_t entityId);
};

} // namespace Pellory
