#pragma once

#include "localserver/core/state.h"

namespace LocalServer {

/// Returns the next remark that `data/server/small_talk.json` has for an occasion. Each remark is used once before any
/// is repeated.
std::string NextRemark(State& state, const std::string& occasion);

} // namespace LocalServer
