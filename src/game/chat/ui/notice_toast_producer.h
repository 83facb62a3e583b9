#pragma once

#include "game/chat/records/notice.h"
#include "game/common/toasts/toast_producer.h"
#include "runtime/dictionary.h"

namespace Pellory {

/// Shows toasts for certain new notices. Notices of the default category have no screen, so they are marked as viewed
/// when they arrive.
class NoticeToastProducer : public AbstractToastProducer {
public:
    void StartProducing() override;

private:
    static void OnNoticesChanged(NoticeCategory category, const Dictionary<int, Ref<Notice>>& previousByChangedId);
    static void ProduceToastForNotice(const Notice& notice);
    static void MarkDefaultNoticesRead();
};

} // namespace Pellory
