#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Returns the parameters of the call that heals this hero completely.
ValueDictionary ParametersToHeal(const ValueDictionary& hero);

} // namespace LocalServer
