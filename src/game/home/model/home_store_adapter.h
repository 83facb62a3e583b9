#pragma once

#include "game/equipment/model/equipment_store.h"
#include "observation/observation_set.h"
#include "runtime/event.h"

namespace Pellory {

class HomeSite;
struct OtherUser;
struct UserLandState;

/// Provides the data of the home in the scene, which is either the player's own home or another player's. The id of a
/// room is the id of its land.
class HomeStoreAdapter : public Object {
public:
    /// A callback that runs when the furniture of a room may have changed. It must read the furniture from the adapter,
    /// because both arguments may be empty.
    using EquipmentObserver = ObserverCallback<EquippedSlots, EquippedSlots>;
    using LandObserver = ObserverCallback<Ref<UserLandState>, Ref<UserLandState>>;

    /// Calls `onEquipmentUpdated` when the room's furniture may have changed, and `onUserLandUpdated` when its land has
    /// changed. Throws `ArgumentError` if the room is already registered.
    virtual void Register(int roomId, const EquipmentObserver& onEquipmentUpdated,
                          const LandObserver& onUserLandUpdated);
    virtual void Reset(int roomId);
    virtual void Initialize() {}

    virtual bool IsOwnerMode() const = 0;
    virtual bool IsRoomInfoAvailable(int roomId) const = 0;
    virtual int GetRoomLevel(int roomId) const = 0;
    /// Returns the level that decides how the room is decorated.
    virtual int GetSplendour(int roomId) const { return GetRoomLevel(roomId); }
    virtual bool CanUpgradeRoom(int roomId) const = 0;
    /// Returns the piece in the slot, or null if the slot is empty.
    virtual Ref<UserEquipmentInstance> GetEquipmentInstance(int roomId, const std::string& slotId) const = 0;

    /// This and the next event are only raised for the player's own home. When `Reset` has been called for all
    /// registered rooms, the observers of both events are removed.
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
    void StartObservationsForAllRooms();

    /// The observations that all rooms share. They exist while at least one room is registered.
    ObservationSet sharedObservations;
    Dictionary<int, ObservationSet> roomObservations;
};

class HomeStoreNeighbourAdapter : public HomeStoreAdapter {
public:
    explicit HomeStoreNeighbourAdapter(Ref<HomeSite> homeSite) : homeSite(std::move(homeSite)) {}

    /// Notifies the rooms about their furniture, as soon as it has been downloaded.
    void Initialize() override;

    bool IsOwnerMode() const override { return false; }
    bool IsRoomInfoAvailable(int) const override { return false; }
    int GetRoomLevel(int) const override { return 1; }
    /// Returns the level of the whole home, because the client doesn't know the levels of another player's rooms.
    int GetSplendour(int) const override { return GetHomeLevel(); }
    bool CanUpgradeRoom(int) const override { return false; }
    Ref<UserEquipmentInstance> GetEquipmentInstance(int roomId, const std::string& slotId) const override;

    const Ref<OtherUser>& GetUser() const;
    std::string GetPlayerName() const;
    int64_t GetPlayerAvatarId() const;
    int GetHomeLevel() const;
    /// This and the next function return the score and the rank of the home's owner as text. The text is empty if the
    /// value is unknown or 0.
    std::string GetScore() const;
    std::string GetRank() const;

private:
    void ShowEquipment(const EquippedSlots& slots) const { TriggerEquipmentUpdate(/*oldSlots=*/{}, slots); }

    Ref<HomeSite> homeSite;
};

} // namespace Pellory
