/*
 * Requests the given tables in a single call, with a time limit of 60 seconds in place of the
 * usual one.
 */
#include "game/core/api/version_api.h"

namespace Pellory {

void VersionAPI::GetTechTreeBranch(const std::vector<std::string>& leaves, int version, RemoteSuccessCallback<> success,
                                   RemoteFailureCallback<> failure) {
    Call("game/version/get_tech_tree_branch", {{"leaves", leaves}, {"version", version}}, success, failure,
         {.overwriteTimeout = FETCH_TECHTREE_BRANCH_TIMEOUT, .removeProcessedKeys = true});
}

} // namespace Pellory
