#pragma once

#include "game/equipment/model/equipment_store.h"
#include "observation/observation_set.h"
#include "runtime/event.h"

namespace Pellory {

class HomeSite;
struct OtherUser;
struct UserLandState;

/// The home as the scene and its rooms see it, whether it is the player's or a neighbour's. A room's id is its land's.
class HomeStoreAdapter : public Object {
public:
    /// Both get the old value and the new one. Two empty maps only ask the room to look again.
    using EquipmentObserver = ObserverCallback<EquippedSlots, EquippedSlots>;
    using LandObserver = ObserverCallback<Ref<UserLandState>, Ref<UserLandState>>;

    /// Throws `ArgumentError` for a room that is registered already.
    virtual void Register(int roomId, const EquipmentObserver& onEquipmentUpdated,
                          const LandObserver& onUserLandUpdated);
    virtual void Reset(int roomId);
    virtual void Initialize() {}

    virtual bool IsOwnerMode() const = 0;
    virtual bool IsRoomInfoAvailable(int roomId) const = 0;
    virtual int GetRoomLevel(int roomId) const = 0;
    /// As which level a room is decorated.
    virtual int GetSplendour(int roomId) const { return GetRoomLevel(roomId); }
    virtual bool CanUpgradeRoom(int roomId) const = 0;
    /// Null for an empty slot.
    virtual Ref<UserEquipmentInstance> GetEquipmentInstance(int roomId, const std::string& slotId) const = 0;

    /// Only the owner's adapter raises these, and it empties them when the last room is reset.
    Event<> OnInventoryUpdated;
    Event<> OnUserLandConstructionUpdated;

protected:
    void TriggerEquipmentUpdate(const EquippedSlots& oldSlots, const EquippedSlots& newSlots) const;

private:
    Dictionary<int, EquipmentObserver> equipmentUpdatedActions;
};

class HomeStoreOwnerAdapter : public HomeStoreAdapter {
public:
    void Register(int roomId, const EquipmentObserver& onEquipmentUpdated,
                  const LandObserver& onUserLandUpdated) override;
    void Reset(int roomId) override;

    bool IsOwnerMode() const override { return true; }
    bool IsRoomInfoAvailable(int) const override { return true; }
    int GetRoomLevel(int roomId) const override;
    bool CanUpgradeRoom(int roomId) const override;
    Ref<UserEquipmentInstance> GetEquipmentInstance(int roomId, const std::string& slotId) const override;

private:
    void StartSharedObservations();

    /// They last while any room is registered.
    ObservationSet sharedObservations;
    Dictionary<int, ObservationSet> roomObservations;
};

class HomeStoreNeighbourAdapter : public HomeStoreAdapter {
public:
    explicit HomeStoreNeighbourAdapter(Ref<HomeSite> homeSite) : homeSite(std::move(homeSite)) {}

    /// Gives the rooms their furniture, now or when it arrives.
    void Initialize() override;

    bool IsOwnerMode() const override { return false; }
    bool IsRoomInfoAvailable(int) const override { return false; }
    int GetRoomLevel(int) const override { return 1; }
    /// A visitor is told no more than the level of the whole home.
    int GetSplendour(int) const override { return GetHomeLevel(); }
    bool CanUpgradeRoom(int) const override { return false; }
    Ref<UserEquipmentInstance> GetEquipmentInstance(int roomId, const std::string& slotId) const override;

    const Ref<OtherUser>& GetUser() const;
    std::string GetPlayerName() const;
    int64_t GetPlayerAvatarId() const;
    int GetHomeLevel() const;
    /// These two are empty for none, and for 0.
    std::string GetScore() const;
    std::string GetRank() const;

private:
    void ShowEquipment(const EquippedSlots& slots) const { TriggerEquipmentUpdate({}, slots); }

    Ref<HomeSite> homeSite;
};

} // namespace Pellory
