#pragma once

#include "localserver/game/household.h"

namespace LocalServer {

/// Sets each resource's rate from the household's attributes. What is waiting to be collected stays.
void UpdateProduction(const Household& household);

/// Returns how much of the resource was waiting, and starts producing anew.
int64_t TakeProduce(const Household& household, int resourceType);

} // namespace LocalServer
