#pragma once

// A feature is one file in this folder with one function, declared here and called in `features.cpp`.

namespace LocalServer {

class Routes;

void AddAllFeatures(Routes& routes);

void AddAuth(Routes& routes);
void AddChannels(Routes& routes);
void AddPolls(Routes& routes);
void AddFeedback(Routes& routes);
void AddHome(Routes& routes);
void AddHouseholds(Routes& routes);
void AddInventory(Routes& routes);
void AddLinking(Routes& routes);
void AddMetrics(Routes& routes);
void AddPush(Routes& routes);
void AddResearch(Routes& routes);
void AddTables(Routes& routes);
void AddTimerHelp(Routes& routes);
void AddTutorial(Routes& routes);

} // namespace LocalServer
