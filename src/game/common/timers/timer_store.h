#pragma once

#include "app/stores/base_store.h"
#include "game/common/records/timer_help_request.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

/// The open requests for help with timers, by the server's key.
class TimerStore : public BaseStore<TimerStore> {
public:
    TimerStore();

    /// A null request is gone; those that are not mentioned stay.
    void OnTimerHelpRequestsUpdate(const Dictionary<std::string, Ref<TimerHelpRequest>>& requests);

    ObservableDictionary<std::string, Ref<TimerHelpRequest>> userHelpRequests;
    /// Everybody else's.
    ObservableDictionary<std::string, Ref<TimerHelpRequest>> groupHelpRequests;
};

} // namespace Pellory
