/*
 * Keeps the latest errands from the server and counts how many of them are ongoing or collectable.
 * The constructor hooks the store up to `duration_quests` in the responses and registers what
 * builds on it: timer trackers, notifications and toasts. Each packet is merged with the current
 * one, indexed by id and then published to the observers.
 */
#include "game/events/model/errands/duration_quest_store.h"

#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/events/model/errands/duration_quest_producers.h"
#include "game/events/model/errands/duration_quest_timers.h"
#include "game/events/model/errands/user_duration_quest_extension.h"

namespace Pellory {
namespace {

DurationQuestMap IndexById(const DurationQuestList& quests) {
    DurationQuestMap index;
    if (!quests)
        return index;
    for (const Ref<UserDurationQuest>& quest : *quests) {
        if (UserDurationQuestExtension::IsDisplayable(*quest))
            index.Set(quest->id, quest);
    }
    return index;
}

// Counts anew on each call instead of keeping a total, because an errand can become collectable as
// time passes, without a new packet.
int CountWhere(const DurationQuestMap& quests, bool (*test)(const UserDurationQuest&)) {
    int count = 0;
    for (const auto& [id, quest] : quests)
        count += test(*quest);
    return count;
}

} // namespace

DurationQuestStore::DurationQuestStore() {
    storeTrx.Add(durationQuestPacket);
    AddResponseHook("duration_quests", {this, &DurationQuestStore::OnDurationQuestPacketUpdated});
    TimerTrackingController::RegisterTimerTrackerManager(New<DurationQuestTimerTrackerManager>());
    AddStoreObserver<DurationQuestNotificationProducer>(*this);
    PelloryToastManager::TryRegisterProducer(New<DurationQuestToastProducer>());
}

int DurationQuestStore::OngoingCityQuestCount() const {
    return CountWhere(cityQuestMap, UserDurationQuestExtension::IsOngoing);
}

int DurationQuestStore::OngoingClanQuestCount() const {
    return CountWhere(clanQuestMap, UserDurationQuestExtension::IsOngoing);
}

int DurationQuestStore::CollectableCityQuestCount() const {
    return CountWhere(cityQuestMap, UserDurationQuestExtension::CanCollect);
}

int DurationQuestStore::CollectableClanQuestCount() const {
    return CountWhere(clanQuestMap, UserDurationQuestExtension::CanCollect);
}

void DurationQuestStore::OnDurationQuestPacketUpdated(const Ref<DurationQuestPacket>& packet) {
    const Ref<DurationQuestPacket> merged = DurationQuestPacketExtension::SafeUpdate(durationQuestPacket.Val(), packet);
    // Indexes the merged packet and not the received one, so that the dictionaries match what
    // `durationQuestPacket` holds afterwards.
    cityQuestMap = IndexById(merged->cityQuests);
    clanQuestMap = IndexById(merged->clanQuests);
    // Must come last. Observers read `cityQuestMap` and `clanQuestMap` when they are notified, and
    // would otherwise still see the errands of the previous packet.
    durationQuestPacket.SetVal(merged);
}

} // namespace Pellory
