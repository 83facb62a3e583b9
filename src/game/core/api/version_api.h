#pragma once

#include "net/base_api.h"

namespace Pellory {

class VersionAPI : public BaseAPI {
public:
    /// Seconds.
    static constexpr int FETCH_TECHTREE_BRANCH_TIMEOUT = 60;

    /// Downloads the tables that `leaves` names into `TechTreeStore`'s pending update. `version` is
    /// that of the present tables, or 0. Trying again is up to the caller.
    static void GetTechTreeBranch(const std::vector<std::string>& leaves, int version, RemoteSuccessCallback<> success,
                                  RemoteFailureCallback<> failure);
};

} // namespace Pellory
