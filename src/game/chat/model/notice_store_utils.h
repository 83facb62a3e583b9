#pragma once

#include "game/chat/records/notice.h"
#include "runtime/dictionary.h"

namespace Pellory {

class NoticeStoreUtils {
public:
    // These three are by category number.

    static Dictionary<int, int> NoticesLastIdMap();
    /// The last id where none is missing.
    static Dictionary<int, int> OldestMissingNoticeIds();
    /// The ids after which the server is to send, so that the gaps are filled too.
    static Dictionary<int, int> GetNoticeIdsToPoll();

    /// When the oldest gap that is still open was seen, by the device's clock.
    static std::optional<double> GetOldestMissingNoticeTimestamp();

    static int GetNewCombatNoticeCount(std::optional<NoticeType> type = std::nullopt);
    static int GetAllyNoticeCount(bool newOnly);
    static int GetNewOtherNoticeCount();
};

} // namespace Pellory
