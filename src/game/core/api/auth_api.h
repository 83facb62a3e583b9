#pragma once

#include "app/auth/shared_auth_api.h"

namespace Pellory {

struct LoginPacket;
struct ShowNuvoIdSignupPacket;

/// Adds this game's own calls to the login calls of `SharedAuthAPI`.
class AuthAPI : public SharedAuthAPI {
public:
    static constexpr const char* resumeConnectionPath = "game/auth/resume_connection/";

    /// Makes each login send the version of the client's tables. Call this before the first login.
    static void Initialize();

    /// Resumes the session and requests the game state, for example after a pause. The parameters tell the server what
    /// the client already has, so that the answer can leave it out.
    static void ResumeConnection(const Dictionary<int, int>& lastNoticeIdsByCategory,
                                 std::optional<int64_t> questLastUpdateDate,
                                 const std::vector<int64_t>& existingCompetitionInstanceIds,
                                 std::optional<int64_t> competitionLastUpdatedDate,
                                 RemoteSuccessCallback<Ref<LoginPacket>> success, RemoteFailureCallback<> failure,
                                 bool retry = false);

    static void ShouldShowNuvoSignupInStore(RemoteSuccessCallback<Ref<ShowNuvoIdSignupPacket>> success,
                                            RemoteFailureCallback<> failure, bool retry = false);
};

} // namespace Pellory
