/*
 * Computes the badge counts for errands, in two families. The sources based on
 * `AbstractDurationQuestBadgeDataSource` get a city and a clan count from the store, and
 * `SetCountFrom` turns them into one number. The menu button sources look at one quest type and
 * show at most 1. All of them recount when the store's packet changes. Those whose result also
 * depends on time observe timers too, since an errand can finish without a new packet.
 */
#include "game/events/model/errands/duration_quest_badges.h"

#include "engine/data/type_registry.h"
#include "engine/frame/routine.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/events/model/errands/duration_quest_store_utils.h"
#include "game/events/model/errands/user_duration_quest_extension.h"
#include "game/groups/model/group_service.h"
#include "game/groups/model/group_store.h"
#include "runtime/fields.h"

namespace Pellory {

void AbstractDurationQuestBadgeDataSource::Describe(Fields<AbstractDurationQuestBadgeDataSource>& fields) {
    fields.Inherit<AbstractBadgeDataSource>()
        .Add("includeCityQuests", &AbstractDurationQuestBadgeDataSource::includeCityQuests)
        .Add("includeClanQuests", &AbstractDurationQuestBadgeDataSource::includeClanQuests);
}

bool AbstractDurationQuestBadgeDataSource::CanObserve() const {
    // The other functions use `Instance()`, so they may only run while the store exists.
    return DurationQuestStore::TryInstance() != nullptr;
}

void AbstractDurationQuestBadgeDataSource::Observe() {
    observations.Observe(DurationQuestStore::Instance().durationQuestPacket,
                         {this, &AbstractDurationQuestBadgeDataSource::OnDurationQuestPacketUpdated});
    // Joining or leaving a crew changes the result of `SetCountFrom` even if no new packet
    // arrives.
    Watch(GroupStore::Instance().groupInfo);
}

void AbstractDurationQuestBadgeDataSource::SetCountFrom(int cityCount, int clanCount) {
    // Leaves out the crew's errands if the player has left the crew, because the store still contains them then.
    const bool hasClanQuests = includeClanQuests && GroupService::IsInGroup();
    // With both kinds included, 2 city and 3 clan errands give 5 for a crew member and 2 for a
    // player without a crew. Until the errands are unfolded, the badge shows 0 in either case.
    const int total = (includeCityQuests ? cityCount : 0) + (hasClanQuests ? clanCount : 0);
    SetCount(UnfoldingService::IsUnfolded(UnfoldingStep::DURATION_QUEST) ? total : 0);
}

void DurationQuestAvailableSlotBadgeDataSource::UpdateBadgeCount() {
    SetCountFrom(DurationQuestStoreUtils::GetNumAvailableCityQuests(),
                 DurationQuestStoreUtils::GetNumAvailableClanQuests());
}

void DurationQuestCollectableBadgeDataSource::StopObserving() {
    // These observers are kept in `timerTrackerObservers`, apart from those of the base class, and
    // so need their own cleanup.
    timerTrackerObservers.CleanupDurationQuestTimerObservers();
    AbstractDurationQuestBadgeDataSource::StopObserving();
}

void DurationQuestCollectableBadgeDataSource::Observe() {
    AbstractDurationQuestBadgeDataSource::Observe();
    // Covers the errands that are already in the packet. Later packets go through
    // `OnDurationQuestPacketUpdated`.
    ObserveTimers();
}

void DurationQuestCollectableBadgeDataSource::OnDurationQuestPacketUpdated() {
    // The new packet may contain errands that have just started, whose timers nobody observes yet.
    ObserveTimers();
    UpdateBadgeCount();
}

void DurationQuestCollectableBadgeDataSource::UpdateBadgeCount() {
    const DurationQuestStore& store = DurationQuestStore::Instance();
    SetCountFrom(store.CollectableCityQuestCount(), store.CollectableClanQuestCount());
}

// Counts again one second later, because a tracker finishes up to a second before its errand can be collected. This is
// repeated until the errand can be collected.
Routine DurationQuestCollectableBadgeDataSource::RecountSoon() {
    co_await Seconds(1);
    // The store may have gone away during the wait. The packet handler is called instead of
    // `UpdateBadgeCount` because it also observes the timers anew, which the repetition depends
    // on.
    if (CanObserve())
        OnDurationQuestPacketUpdated();
}

void DurationQuestCollectableBadgeDataSource::ObserveTimers() {
    const Ref<DurationQuestPacket> packet = DurationQuestStore::Instance().durationQuestPacket.Val();
    const DurationQuestTimerObservers::StateCallback stateCallback{
        this, &DurationQuestCollectableBadgeDataSource::OnTimerStateChange};
    if (includeCityQuests)
        timerTrackerObservers.ObserveOngoingDurationQuestTimerState(packet->cityQuests, stateCallback);
    if (includeClanQuests)
        timerTrackerObservers.ObserveOngoingDurationQuestTimerState(packet->clanQuests, stateCallback);
}

void DurationQuestCollectableBadgeDataSource::OnTimerStateChange(TimerState state, const QuestTimerKey&) {
    // Other state changes don't make an errand collectable, so they need no recount.
    if (state == TimerState::STATE_FINISHED)
        RunningRoutine::Start(this, RecountSoon());
}

void DurationQuestTimerMenuButtonBadgeDataSource::Observe() {
    Watch(DurationQuestStore::Instance().durationQuestPacket);
    WatchUnfolding(UnfoldingStep::DURATION_QUEST);
}

void DurationQuestTimerMenuButtonBadgeDataSource::UpdateBadgeCount() {
    // Leaves the count as it is and watches no timer. `Observe` watches this unfolding step, so
    // the count follows once it is reached.
    if (!UnfoldingService::IsUnfolded(UnfoldingStep::DURATION_QUEST))
        return;
    const Ref<UserDurationQuest> ongoingErrand = DurationQuestStoreUtils::GetOngoingQuest(questType);
    const Ref<AbstractTimerTracker> tracker =
        ongoingErrand ? UserDurationQuestExtension::GetTimerTracker(*ongoingErrand) : nullptr;
    // Done at every update, because the ongoing errand may be a different one by now. While it
    // runs and can't be collected, the count is 0.
    WatchTimers({tracker});
    // The count is 1 if the first ongoing errand waits to be collected. Without an ongoing errand, it is 1 if there is
    // anything else to do.
    SetCount(tracker ? tracker->IsActionable() : HasSomethingToDo());
}

bool DurationQuestTimerMenuButtonBadgeDataSource::HasSomethingToDo() const {
    // An empty list may just mean that the errands haven't been fetched, so unfetched data counts
    // as something to do. The result is false only if the list is empty, fetched and can't be
    // refreshed with a video.
    return !DurationQuestStoreUtils::GetQuests(questType).IsEmpty() ||
           DurationQuestStoreUtils::IsDataUnfetched(questType) ||
           DurationQuestStoreUtils::CanRefreshWithRewardedVideo(questType);
}

void ClanDurationQuestTimerMenuButtonBadgeDataSource::Observe() {
    DurationQuestTimerMenuButtonBadgeDataSource::Observe();
    // Needed because `HasSomethingToDo` depends on crew membership here, which can change without
    // a new packet.
    Watch(GroupStore::Instance().groupInfo);
}

bool ClanDurationQuestTimerMenuButtonBadgeDataSource::HasSomethingToDo() const {
    // A player without a crew can join one.
    return !GroupService::IsInGroup() || DurationQuestTimerMenuButtonBadgeDataSource::HasSomethingToDo();
}

// Lists the concrete sources only, not their shared base classes. A new source has to be added
// here to be registered.
const Registration durationQuestBadges([](TypeRegistry& types) {
    types.Add<DurationQuestAvailableSlotBadgeDataSource>()
        .Add<DurationQuestCollectableBadgeDataSource>()
        .Add<CityDurationQuestTimerMenuButtonBadgeDataSource>()
        .Add<ClanDurationQuestTimerMenuButtonBadgeDataSource>();
});

} // namespace Pellory
