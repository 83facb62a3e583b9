#pragma once

#include "localserver/core/state.h"

namespace LocalServer {

/// What `data/server/small_talk.json` has for that occasion. Every remark has its turn before one comes again.
std::string NextRemark(State& state, const std::string& occasion);

} // namespace LocalServer
