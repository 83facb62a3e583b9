#include "localserver/features/features.h"

namespace LocalServer {

void AddAllFeatures(Routes& routes) {
    AddAuth(routes);
    AddChannels(routes);
}

} // namespace LocalServer
