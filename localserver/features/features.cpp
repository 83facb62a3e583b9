#include "localserver/features/features.h"

namespace LocalServer {

void AddAllFeatures(Routes& routes) {
    AddAuth(routes);
    AddTables(routes);
    AddChannels(routes);
    AddFeedback(routes);
    AddTutorial(routes);
}

} // namespace LocalServer
