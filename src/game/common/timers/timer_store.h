#pragma once

#include "app/stores/base_store.h"
#include "game/common/records/timer_help_request.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

/// The open requests for help with timers: those of the player, and those of their crewmates. The server chooses the
/// keys of both dictionaries.
class TimerStore : public BaseStore<TimerStore> {
public:
    TimerStore();

    /// Merges `requests` into the store. A null value removes the request with the same key.
    void OnTimerHelpRequestsUpdate(const Dictionary<std::string, Ref<TimerHelpRequest>>& requests);

    ObservableDictionary<std::string, Ref<TimerHelpRequest>> userHelpRequests;
    /// The requests of the player's crewmates.
    ObservableDictionary<std::string, Ref<TimerHelpRequest>> groupHelpRequests;
};

} // namespace Pellory
