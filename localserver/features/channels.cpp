/*
 * Registers the paths that clients subscribe to as channels on the given routes; nothing is
 * published from here.
 */
#include "localserver/features/features.h"
#include "localserver/routes.h"

namespace LocalServer {

void AddChannels(Routes& routes) {
    routes.AddChannel("game/subscribe/notices/");
    routes.AddChannel("game/subscribe/global_message/");
    routes.AddChannel("game/subscribe/group_chat/");
    routes.AddChannel("game/subscribe/segment/");
    routes.AddChannel("game/subscribe/segment/visibility/");
}

} // namespace LocalServer
