#include "localserver/features/features.h"

namespace LocalServer {

void AddAllFeatures(Routes& routes) {
    AddAuth(routes);
    AddChannels(routes);
    AddFeedback(routes);
}

} // namespace LocalServer
