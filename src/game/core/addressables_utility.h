#pragma once

#include "runtime/namespaces.h"

#include <string>

namespace Pellory {

class AddressablesUtility {
public:
    /// Names the build of the assets: the configuration's override, else the server's, else the one shipped.
    static std::string AddressablesGitHash();
};

} // namespace Pellory
