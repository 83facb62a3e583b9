#pragma once

#include "app/stores/base_store.h"
#include "game/events/records/duration_quest.h"

namespace Pellory {

using DurationQuestMap = Dictionary<int64_t, Ref<UserDurationQuest>>;

/// The errands of the player and of their crew. The server sends them in its answers to calls about errands, and not in
/// the game state. Read them through `DurationQuestStoreUtils`.
class DurationQuestStore : public BaseStore<DurationQuestStore> {
public:
    DurationQuestStore();

    int OngoingCityQuestCount() const;
    int OngoingClanQuestCount() const;
    /// This and the next function count the errands whose rewards can be collected. Observers aren't notified when an
    /// errand's time is over and the result changes.
    int CollectableCityQuestCount() const;
    int CollectableClanQuestCount() const;

    /// The latest values from the server's answers about errands. Never null.
    ObservableObject<Ref<DurationQuestPacket>> durationQuestPacket{New<DurationQuestPacket>()};
    /// This and the next dictionary contain the errands of `durationQuestPacket`, in the same order. The keys are
    /// instance ids. Collected errands are left out, even if the server still sends them.
    DurationQuestMap cityQuestMap;
    DurationQuestMap clanQuestMap;

private:
    void OnDurationQuestPacketUpdated(const Ref<DurationQuestPacket>& packet);
};

} // namespace Pellory
