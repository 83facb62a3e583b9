#pragma once

#include "runtime/namespaces.h"

#include <string>

namespace Pellory {

class AddressablesUtility {
public:
    /// Returns the hash of the asset build to use: the override from `PelloryConfig`, or else the build that the server
    /// wants, or else the shipped one.
    static std::string AddressablesGitHash();
};

} // namespace Pellory
