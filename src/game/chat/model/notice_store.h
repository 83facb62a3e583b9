#pragma once

#include "app/stores/base_store.h"
#include "game/chat/records/notice.h"
#include "net/base_api.h"
#include "observation/observable_dictionary.h"
#include "observation/observable_list.h"
#include "runtime/event.h"

#include <map>

namespace Pellory {

struct GameState;

using NoticeViewedCallback = Callback<>;

/// Ids that were passed over, from the one that it is stored under.
struct NoticeGap {
    bool operator==(const NoticeGap&) const = default;

    int lastId = 0;
    /// When it was seen, by the device's clock.
    double timestamp = 0;
};

/// The player's reports. Ids follow one another within a category, so a gap means that a push was lost.
class NoticeStore : public BaseStore<NoticeStore> {
public:
    using Notices = ObservableDictionary<int, Ref<Notice>>;
    /// By their first ids. A range costs no more than a single id.
    using Gaps = ObservableDictionary<int, NoticeGap>;
    using MissingIds = std::map<NoticeCategory, Gaps::Map>;

    NoticeStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// Only ever raises the mark, and tells the server when it does. The callbacks run either way.
    void SetLastViewedId(NoticeCategory category, int lastViewedId);
    void AddNoticeViewedCallback(NoticeCategory category, const NoticeViewedCallback& callback);
    void RemoveNoticeViewedCallback(NoticeCategory category, const NoticeViewedCallback& callback);
    void NotifyNoticeViewedObservers(NoticeCategory category) const;

    MissingIds GetMissingNoticeIds() const;
    /// Stops waiting for those, or for all.
    void GiveUpMissingNotices(const MissingIds& ids);
    void ClearMissingNotices() { GiveUpMissingNotices(GetMissingNoticeIds()); }

    // Every category has its entry in these four.

    std::map<NoticeCategory, Notices> notices;
    ObservableDictionary<NoticeCategory, int> lastViewedIds;
    Dictionary<NoticeCategory, int> lastIds;
    std::map<NoticeCategory, Gaps> missingNoticeIdsToTimestamps;

    /// When a map of notices last arrived, by the device's clock, and how often one has.
    double lastNoticesReceivedTimestamp = 0;
    int noticesReceivedCount = 0;

private:
    void OnNoticesLastViewedIdMapUpdate(const Dictionary<int, int>& idsByCategory);
    void OnNoticesMapUpdate(const Dictionary<int, std::vector<Ref<Notice>>>& noticesByCategory);
    void ProcessNotices(NoticeCategory category, const std::vector<Ref<Notice>>& received);

    std::map<NoticeCategory, Event<>> noticeViewedCallbacks;
    /// Until then, the ids below the first that arrive are no gap.
    bool isInitialPollingDone = false;
};

/// Messages that are only ever shown as toasts.
class TransientNoticeStore : public BaseStore<TransientNoticeStore> {
public:
    TransientNoticeStore();

    void MarkAllAsRead() { transientNotices.Clear(); }

    ObservableList<Ref<TransientNotice>> transientNotices;

private:
    void OnTransientNoticesUpdate(const std::vector<Ref<TransientNotice>>& received) {
        transientNotices.AddRange(received);
    }
};

/// Screens go through `NoticeStore::SetLastViewedId` rather than call this.
class NoticeAPI : public BaseAPI {
public:
    static void SetNoticesLastViewedId(NoticeCategory category, int lastViewedId, RemoteSuccessCallback<> success,
                                       RemoteFailureCallback<> failure, bool retry);
};

} // namespace Pellory
