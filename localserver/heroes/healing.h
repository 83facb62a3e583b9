#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// The parameters of the call by which that hero rests until all is well.
ValueDictionary OrderToRest(const ValueDictionary& hero);

} // namespace LocalServer
