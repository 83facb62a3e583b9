#pragma once

#include "runtime/namespaces.h"

#include <string>

namespace Pellory {

/// Shows one view with its designer data, in place of the game.
class ViewPreview {
public:
    /// Turns preview mode on and replaces the loaded scenes. Throws `ArgumentError` unless the address is a view's.
    /// Each key, condition and call of the view that nothing knows is logged with its file and line.
    static void Open(const std::string& address);
};

} // namespace Pellory
