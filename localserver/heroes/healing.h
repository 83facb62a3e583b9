#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Returns the parameters of the call that heals this hero completely.
DictionaryRef ParametersToHeal(const DictionaryRef& hero);

} // namespace LocalServer
