#pragma once

#include "game/chat/records/notice.h"
#include "game/common/toasts/toast_producer.h"
#include "runtime/dictionary.h"

namespace Pellory {

/// Toasts each new notice. One of the default category counts as viewed from then on.
class NoticeToastProducer : public AbstractToastProducer {
public:
    void StartProducing() override;

private:
    static void OnNoticesChanged(NoticeCategory category, const Dictionary<int, Ref<Notice>>& diff);
    static void ProduceToastForNotice(const Notice& notice);
    static void MarkDefaultNoticesRead();
};

} // namespace Pellory
