#pragma once

#include "game/equipment/model/equipment_scouting_packet.h"
#include "game/equipment/model/equipment_store.h"
#include "runtime/event.h"

namespace Pellory {

struct OtherUser;

/// Another player's home, while the player visits it. The download of the home's furniture begins when this object is
/// created.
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
    /// Maps slot ids to the furniture in them. Only the equipment id and the style of each piece are known. Null until
    /// the furniture has been downloaded.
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
