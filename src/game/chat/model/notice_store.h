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

/// A range of successive notice ids that are missing, although the client has received later notices. The first id is
/// the key in `Gaps`.
struct NoticeGap {
    bool operator==(const NoticeGap&) const = default;

    int lastId = 0;
    /// When the client noticed that these notices are missing, by the device's clock.
    double missingSince = 0;
};

/// The notices that the player has received. In each category, the server gives them consecutive ids. So if ids are
/// missing, a push may have been lost.
class NoticeStore : public BaseStore<NoticeStore> {
public:
    using Notices = ObservableDictionary<int, Ref<Notice>>;
    /// The missing notice ids of one category, as ranges. The keys are the first ids of the ranges.
    using Gaps = ObservableDictionary<int, NoticeGap>;
    using MissingIds = std::map<NoticeCategory, Gaps::Map>;

    NoticeStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// Marks the notices up to this id as viewed, and notifies the server. Does neither if the notice with this id is
    /// already viewed. The callbacks of `AddNoticeViewedCallback` always run.
    void SetLastViewedId(NoticeCategory category, int lastViewedId);
    void AddNoticeViewedCallback(NoticeCategory category, const NoticeViewedCallback& callback);
    void RemoveNoticeViewedCallback(NoticeCategory category, const NoticeViewedCallback& callback);
    void NotifyNoticeViewedObservers(NoticeCategory category) const;

    MissingIds GetMissingNoticeIds() const;
    /// Gives up these missing notices, so that the client no longer polls for them. `ClearMissingNotices` gives up all
    /// missing notices.
    void GiveUpMissingNotices(const MissingIds& ids);
    void ClearMissingNotices() { GiveUpMissingNotices(GetMissingNoticeIds()); }

    // Each of the next four fields contains an entry for every category.

    std::map<NoticeCategory, Notices> notices;
    ObservableDictionary<NoticeCategory, int> lastViewedIds;
    Dictionary<NoticeCategory, int> lastIds;
    std::map<NoticeCategory, Gaps> missingNoticeIdsToTimestamps;

    /// When the client last received a `notices_map`, by the device's clock. The next field counts how many it has
    /// received.
    double lastNoticesReceivedTimestamp = 0;
    int noticesReceivedCount = 0;

private:
    void OnNoticesLastViewedIdMapUpdate(const Dictionary<int, int>& idsByCategory);
    void OnNoticesMapUpdate(const Dictionary<int, std::vector<Ref<Notice>>>& noticesByCategory);
    void ProcessNotices(NoticeCategory category, const std::vector<Ref<Notice>>& received);

    std::map<NoticeCategory, Event<>> noticeViewedCallbacks;
    /// False until the client has received its first `notices_map`. Ids that this one skips don't count as missing.
    bool isInitialPollingDone = false;
};

/// Messages that are only shown as toasts, and are not kept as notices.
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

/// The server calls about notices. Screens use `NoticeStore::SetLastViewedId` instead, which also updates the store.
class NoticeAPI : public BaseAPI {
public:
    static void SetNoticesLastViewedId(NoticeCategory category, int lastViewedId, RemoteSuccessCallback<> success,
                                       RemoteFailureCallback<> failure, bool retry);
};

} // namespace Pellory
