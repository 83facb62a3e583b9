#pragma once

#include "game/chat/records/notice.h"
#include "runtime/dictionary.h"

namespace Pellory {

class NoticeStoreUtils {
public:
    // The next three functions return dictionaries whose keys are the values of `NoticeCategory`.

    static Dictionary<int, int> NoticesLastIdMap();
    /// For each category, returns the first missing notice id. An id is missing if the client has received later
    /// notices, and still polls for this one. If no id is missing, returns the last received id.
    static Dictionary<int, int> OldestMissingNoticeIds();
    /// For each category, returns an id: the next poll must ask for all notices with higher ids. This is the id before
    /// the first missing notice, or the last received id if none is missing.
    static Dictionary<int, int> GetNoticeIdsToPoll();

    /// Returns when the client first found out that a notice is missing, by the device's clock. Only considers notices
    /// that are still missing. Returns null if there are none.
    static std::optional<double> GetOldestMissingNoticeTimestamp();

    static int GetNewCombatNoticeCount(std::optional<NoticeType> type = std::nullopt);
    static int GetAllyNoticeCount(bool newOnly);
    static int GetNewOtherNoticeCount();
};

} // namespace Pellory
