#pragma once

#include "net/response_hook.h"

namespace Pellory {

/// Whether a hook runs because of the answer to a call with this path, and not because of another call or a push. Pass
/// the second parameter of the hook as `request`.
inline bool IsAnswerTo(std::string_view path, const std::optional<RequestView>& request) {
    return request && request->uri == "/" + std::string(path);
}

} // namespace Pellory
