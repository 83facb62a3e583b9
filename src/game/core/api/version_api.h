#pragma once

#include "net/base_api.h"

namespace Pellory {

class VersionAPI : public BaseAPI {
public:
    /// In seconds.
    static constexpr int FETCH_TECHTREE_BRANCH_TIMEOUT = 60;

    /// Downloads the tables whose keys are in `leaves`, for the next update of `TechTreeStore`. `version` is the result
    /// of `TechTreeStore::VersionToUpdateFrom`.
    static void GetTechTreeBranch(const std::vector<std::string>& leaves, int version, RemoteSuccessCallback<> success,
                                  RemoteFailureCallback<> failure);
};

} // namespace Pellory
