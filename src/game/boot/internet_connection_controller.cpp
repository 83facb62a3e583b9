/*
 * Runs an endless coroutine that alternates between a connectivity check and a pause.
 */
#include "game/boot/internet_connection_controller.h"

#include "engine/data/type_registry.h"
#include "foundation/routines/coroutine_runner.h"
#include "game/core/stores/connectivity_store.h"

namespace Pellory {

void InternetConnectionController::OnStart() {
    CoroutineRunner::Instance().StartCoroutine({this, &InternetConnectionController::CheckRepeatedly}, this);
}

Routine InternetConnectionController::CheckRepeatedly() {
    while (true) {
        // The check precedes the wait, so checks fall at about 0, 10 and 20 seconds rather than
        // starting at 10.
        ConnectivityStore::Instance().CheckInternetConnectivity();
        co_await Seconds(INTERNET_CONNECTIVITY_CHECK_INTERVAL);
    }
}

const Registration internetConnectionController([](TypeRegistry& types) { types.Add<InternetConnectionController>(); });

} // namespace Pellory
