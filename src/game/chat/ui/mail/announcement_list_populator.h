/*
 * Declares the populator that polls for mails, refills its cells from the store, tracks the poll
 * in an AwaitedList, and presents a clicked mail in `announcementView`.
 */
#pragma once

#include "game/common/ui/awaited_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Lists the player's mails, the newest first.
class AnnouncementListPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<AnnouncementListPopulator>& fields);

private:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void FetchMails();
    void Refill();

    AwaitedList list{*this, widgetData};
    ViewLayerPair announcementView;
};

} // namespace Pellory
