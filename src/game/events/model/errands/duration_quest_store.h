#pragma once

#include "app/stores/base_store.h"
#include "game/events/records/duration_quest.h"

namespace Pellory {

using DurationQuestMap = Dictionary<int64_t, Ref<UserDurationQuest>>;

/// The errands. No game state carries them: they come with their own calls and polls.
/// Read them through `DurationQuestStoreUtils`.
class DurationQuestStore : public BaseStore<DurationQuestStore> {
public:
    DurationQuestStore();

    int OngoingCityQuestCount() const;
    int OngoingClanQuestCount() const;
    /// These two change with the clock.
    int CollectableCityQuestCount() const;
    int CollectableClanQuestCount() const;

    /// Never null.
    ObservableObject<Ref<DurationQuestPacket>> durationQuestPacket{New<DurationQuestPacket>()};
    /// The packet's lists by instance id, in their order. A collected errand is over, even if the server keeps it.
    DurationQuestMap cityQuestMap;
    DurationQuestMap clanQuestMap;

private:
    void OnDurationQuestPacketUpdated(const Ref<DurationQuestPacket>& packet);
};

} // namespace Pellory
