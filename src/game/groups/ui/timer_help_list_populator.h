#pragma once

#include "game/common/ui/awaited_list.h"
#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

class TimerDisplaySetting;
struct TimerHelpRequest;

/// Lists the player's own requests for help with timers, then those of the group that they can still help.
class TimerHelpListPopulator : public ViewWidgetPopulator {
public:
    static void Describe(Fields<TimerHelpListPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    void FetchRequests();
    void Refill();
    ValueDictionary DataOf(const TimerHelpRequest& request) const;

    AwaitedList list{*this, widgetData};
    Ref<TimerDisplaySetting> settings;
};

} // namespace Pellory
