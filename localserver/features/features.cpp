/*
 * Registers the whole set of features on one `Routes` object; a feature's calls exist only once
 * its function is called here.
 */
#include "localserver/features/features.h"

namespace LocalServer {

void AddAllFeatures(Routes& routes) {
    AddAuth(routes);
    AddTables(routes);
    AddChannels(routes);
    AddPolls(routes);
    AddFeedback(routes);
    AddLinking(routes);
    AddMetrics(routes);
    AddPush(routes);
    AddTutorial(routes);
    AddHouseholds(routes);
    AddHome(routes);
    AddResearch(routes);
    AddInventory(routes);
    AddTimerHelp(routes);
}

} // namespace LocalServer
