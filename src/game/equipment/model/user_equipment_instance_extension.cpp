#include "game/equipment/model/user_equipment_instance_extension.h"

#include "game/equipment/model/user_equipment_instance.h"

namespace Pellory {

int UserEquipmentInstanceExtension::GetTrackProgression(const UserEquipmentInstance& piece,
                                                        EquipmentProgressionType track) {
    return SelectByTrack(track, piece.aProgression, piece.bProgression, piece.cProgression);
}

int UserEquipmentInstanceExtension::GetCurrentLevel(const UserEquipmentInstance& piece) {
    return piece.aProgression;
}

int64_t UserEquipmentInstanceExtension::GetCumulativeLevelXp(const UserEquipmentInstance& piece) {
    return piece.aXP;
}

int UserEquipmentInstanceExtension::GetDisplayRarity(const UserEquipmentInstance& piece) {
    return piece.cProgression > 1 ? piece.cProgression + 1 : piece.cProgression;
}

bool UserEquipmentInstanceExtension::IsEquipped(const UserEquipmentInstance& piece) {
    return piece.attachedEntityType && piece.attachedEntityId && !piece.attachedSlotId.empty();
}

bool UserEquipmentInstanceExtension::IsEquippedTo(const UserEquipmentInstance& piece, EntityType entityType,
                                                  int64_t entityId, std::string_view slotId) {
    return piece.attachedEntityType == entityType && piece.attachedEntityId == entityId &&
           piece.attachedSlotId == slotId;
}

Ref<UserEquipmentInstance> UserEquipmentInstanceExtension::Copy(const UserEquipmentInstance& piece) {
    const auto copy = New<UserEquipmentInstance>(piece);
    copy->rowVersion = -1;
    return copy;
}

Ref<UserEquipmentInstance> UserEquipmentInstanceExtension::GetProgressionPreview(const UserEquipmentInstance& piece,
                                                                                 EquipmentProgressionType track,
                                                                                 int value) {
    const Ref<UserEquipmentInstance> preview = Copy(piece);
    switch (track) {
    case EquipmentProgressionType::A: preview->aProgression = value; break;
    case EquipmentProgressionType::B: preview->bProgression = value; break;
    default: preview->cProgression = value;
    }
    return preview;
}

} // namespace Pellory
