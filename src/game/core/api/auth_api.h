#pragma once

#include "app/auth/shared_auth_api.h"

namespace Pellory {

struct LoginPacket;
struct ShowNuvoIdSignupPacket;

/// The game's share of the auth calls.
class AuthAPI : public SharedAuthAPI {
public:
    static constexpr const char* resumeConnectionPath = "game/auth/resume_connection/";

    /// From now on every auth call says which version of the tables the client holds.
    static void Initialize();

    /// After a pause. The arguments say what the client has, so that the answer need not repeat it.
    static void ResumeConnection(const Dictionary<int, int>& noticesLastIdMap,
                                 std::optional<int64_t> questLastUpdateDate,
                                 const std::vector<int64_t>& existingCompetitionInstanceIds,
                                 std::optional<int64_t> competitionLastUpdatedDate,
                                 RemoteSuccessCallback<Ref<LoginPacket>> success, RemoteFailureCallback<> failure,
                                 bool retry = false);

    static void ShouldShowNuvoSignupInStore(RemoteSuccessCallback<Ref<ShowNuvoIdSignupPacket>> success,
                                            RemoteFailureCallback<> failure, bool retry = false);
};

} // namespace Pellory
