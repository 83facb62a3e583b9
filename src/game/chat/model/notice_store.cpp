/*
 * Stores the server's notices by category and tracks which ids are missing between them. Notices
 * from the game state and from later answers both go through `OnNoticesMapUpdate`, and after the
 * first update `ProcessNotices` records each jump in the ids as a gap. `NoticePollController`
 * observes the gaps, polls for them, and passes those that were missing at the call to
 * `GiveUpMissingNotices`. The store also keeps the last viewed id of each category and reports
 * increases to the server.
 */
#include "game/chat/model/notice_store.h"

#include "game/chat/ui/notice_toast_producer.h"
#include "game/chat/ui/social_toast_producers.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/core/records/game_state.h"
#include "game/core/stores/time_sync_store.h"

#include <set>

namespace Pellory {

namespace {

/// Removes the ids from `first` to `last` from the ranges of missing ids. This can shorten a range or split it in two.
void RemoveFromGaps(NoticeStore::Gaps& gaps, int first, int last) {
    for (const int gapStart : gaps.Keys()) {
        const NoticeGap gap = gaps.At(gapStart);
        if (gapStart > last || gap.lastId < first)
            continue;
        gaps.Remove(gapStart);
        // Removing 7 from the gap 5 to 9 leaves 5 to 6 and 8 to 9. Both parts keep `missingSince`,
        // so the wait for the remaining notices doesn't start again.
        if (gapStart < first)
            gaps.Put(gapStart, {.lastId = first - 1, .missingSince = gap.missingSince});
        if (gap.lastId > last)
            gaps.Put(last + 1, gap);
    }
}

} // namespace

NoticeStore::NoticeStore() {
    storeTrx.Add(lastViewedIds);
    // Every category gets its entries here, because the other methods look them up with `at`, and
    // `NoticePollController` observes only the gap lists that exist when it is enabled.
    for (const NoticeCategory category : EnumValues<NoticeCategory>()) {
        // The id 0 stands for no notice.
        lastIds.Add(category, 0);
        lastViewedIds.Put(category, 0);
        noticeViewedCallbacks.try_emplace(category);
        storeTrx.AddAll(notices[category], missingNoticeIdsToTimestamps[category]);
    }
    AddResponseHook("notices_last_viewed_id_map", {this, &NoticeStore::OnNoticesLastViewedIdMapUpdate});
    AddResponseHook("notices_map", {this, &NoticeStore::OnNoticesMapUpdate});

    PelloryToastManager::TryRegisterProducer(New<NoticeToastProducer>());
}

void NoticeStore::OnGameStateUpdate(const GameState& gameState) {
    const TransactionScope transaction(storeTrx);
    if (gameState.noticesLastViewedIdMap)
        OnNoticesLastViewedIdMapUpdate(*gameState.noticesLastViewedIdMap);
    if (gameState.noticesMap)
        OnNoticesMapUpdate(*gameState.noticesMap);
}

void NoticeStore::SetLastViewedId(NoticeCategory category, int lastViewedId) {
    // The viewed id only moves forward here. If 20 is stored, a call with 15 changes nothing and
    // sends nothing.
    const bool isHigher = lastViewedId > lastViewedIds.At(category);
    if (isHigher)
        lastViewedIds.Put(category, lastViewedId);
    // Also notifies the observers if there are no new notices.
    NotifyNoticeViewedObservers(category);
    if (isHigher)
        NoticeAPI::SetNoticesLastViewedId(category, lastViewedId, /*success=*/{}, /*failure=*/{}, /*retry=*/true);
}

void NoticeStore::AddNoticeViewedCallback(NoticeCategory category, const NoticeViewedCallback& callback) {
    noticeViewedCallbacks.at(category).Add(callback);
}

void NoticeStore::RemoveNoticeViewedCallback(NoticeCategory category, const NoticeViewedCallback& callback) {
    noticeViewedCallbacks.at(category).Remove(callback);
}

void NoticeStore::NotifyNoticeViewedObservers(NoticeCategory category) const {
    noticeViewedCallbacks.at(category).InvokeAndLogErrors();
}

NoticeStore::MissingIds NoticeStore::GetMissingNoticeIds() const {
    MissingIds ids;
    for (const auto& [category, idGaps] : missingNoticeIdsToTimestamps)
        ids[category] = idGaps.BackingDictionary();
    return ids;
}

// Removes ranges of ids and not the keys of `ids`, because a gap may have been split since the
// call. If 5 to 9 was missing and 7 has arrived, this removes both 5 to 6 and 8 to 9.
void NoticeStore::GiveUpMissingNotices(const MissingIds& ids) {
    const TransactionScope transaction(storeTrx);
    for (const auto& [category, gapsToRemove] : ids) {
        for (const auto& [firstId, gap] : gapsToRemove)
            RemoveFromGaps(missingNoticeIdsToTimestamps.at(category), firstId, gap.lastId);
    }
}

void NoticeStore::OnNoticesLastViewedIdMapUpdate(const Dictionary<int, int>& idsByCategory) {
    for (const auto& [number, id] : idsByCategory)
        lastViewedIds.Put(static_cast<NoticeCategory>(number), id);
}

void NoticeStore::OnNoticesMapUpdate(const Dictionary<int, std::vector<Ref<Notice>>>& noticesByCategory) {
    // The periodic poll measures its wait from this time, so each update postpones that poll.
    lastNoticesReceivedTimestamp = TimeSyncStore::CurrentClientTimestamp();
    // Counts the updates, and not the notices in them.
    ++noticesReceivedCount;
    for (const auto& [number, received] : noticesByCategory) {
        // Skips a category that the client doesn't know, because `ProcessNotices` needs its
        // entries to exist.
        if (const auto category = static_cast<NoticeCategory>(number); IsDefined(category))
            ProcessNotices(category, received);
    }
    // Must come after the loop, so that no category in the first update records gaps.
    isInitialPollingDone = true;
}

void NoticeStore::ProcessNotices(NoticeCategory category, const std::vector<Ref<Notice>>& received) {
    Notices& stored = notices.at(category);
    Gaps& idGaps = missingNoticeIdsToTimestamps.at(category);
    int& lastId = lastIds.At(category);
    // The set sorts the ids and drops duplicates, so the order of `received` doesn't matter.
    std::set<int> newIds;
    for (const Ref<Notice>& notice : received) {
        if (notice->id > lastId)
            newIds.insert(notice->id);
        // An older notice may arrive late and fill a gap.
        RemoveFromGaps(idGaps, notice->id, notice->id);
        stored.Put(notice->id, notice);
    }
    // The ids are in ascending order, so every jump is a gap. But ids that the client's first `notices_map` skips don't
    // count as missing. `lastNoticesReceivedTimestamp` is when the notices in `received` have arrived.
    for (const int id : newIds) {
        // If `lastId` is 10 and the new ids are 12 and 14, the gaps are 11 to 11 and 13 to 13.
        // `lastId` is a reference, so `lastIds` then holds 14.
        const int firstMissingId = lastId + 1;
        const int lastMissingId = id - 1;
        if (isInitialPollingDone && firstMissingId <= lastMissingId)
            idGaps.Put(firstMissingId, {.lastId = lastMissingId, .missingSince = lastNoticesReceivedTimestamp});
        lastId = id;
    }
}

// These notices have a response key of their own, so they don't affect the ids and gaps in
// `NoticeStore`.
TransientNoticeStore::TransientNoticeStore() {
    storeTrx.Add(transientNotices);
    AddResponseHook("transient_notices", {this, &TransientNoticeStore::OnTransientNoticesUpdate});

    PelloryToastManager::TryRegisterProducer(New<TransientNoticeToastProducer>());
}

void NoticeAPI::SetNoticesLastViewedId(NoticeCategory category, int lastViewedId, RemoteSuccessCallback<> success,
                                       RemoteFailureCallback<> failure, bool retry) {
    Call("game/message/set_notices_last_viewed_id/", {{"category", category}, {"last_viewed_id", lastViewedId}},
         success, failure, OverSocket(retry));
}

} // namespace Pellory
