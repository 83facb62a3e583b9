#pragma once

#include "net/response_hook.h"

namespace Pellory {

/// Whether a hook hears the answer to a call of `path`, rather than to another call or a push.
inline bool IsAnswerTo(std::string_view path, const std::optional<RequestView>& request) {
    return request && request->uri == "/" + std::string(path);
}

} // namespace Pellory
