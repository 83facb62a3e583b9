#pragma once

#include "game/equipment/model/equipment_scouting_packet.h"
#include "game/equipment/model/equipment_store.h"
#include "runtime/event.h"

namespace Pellory {

struct OtherUser;

/// A visit to another player's home. Making one downloads their furniture, once.
class HomeSite : public Object {
public:
    explicit HomeSite(Ref<OtherUser> otherUser) : otherUser(std::move(otherUser)) {}

    const Ref<OtherUser>& GetUser() const { return otherUser; }
    std::string Username() const;
    int64_t AvatarId() const;
    std::optional<int> TownhallLevel() const;
    std::optional<int64_t> Score() const;
    std::optional<int64_t> Rank() const;

    bool IsEquipmentLoaded() const { return equipment.has_value(); }
    /// The slots of the whole home. Its pieces carry only their looks.
    const std::optional<EquippedSlots>& GetEquipment() const { return equipment; }

    Event<const EquippedSlots&> OnEquipmentLoaded;

private:
    void OnConstructed() override { DownloadEquipment(); }
    void DownloadEquipment();
    void OnEquipmentScouted(const EquipmentScoutingPacket& packet);

    Ref<OtherUser> otherUser;
    std::optional<EquippedSlots> equipment;
};

} // namespace Pellory
