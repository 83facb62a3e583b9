#pragma once

#include "runtime/namespaces.h"

#include <string>

namespace Pellory {

/// Shows a single view with its preview data. The game itself isn't started.
class ViewPreview {
public:
    /// Replaces the loaded scenes with one that shows the view with its sample data. Throws `ArgumentError` if there is
    /// no view at this address.
    static void Open(const std::string& address);
};

} // namespace Pellory
