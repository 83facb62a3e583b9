/*
 * Saves the call's "finished" flag in the player's record, without going through a `Household`.
 */
#include "localserver/features/features.h"
#include "localserver/routes.h"

namespace LocalServer {

void AddTutorial(Routes& routes) {
    routes.Add("game/tutorial/set_first_download/",
               [](Call& call) { call.Player()["first_download_finished"] = call.Bool("finished"); });
}

} // namespace LocalServer
