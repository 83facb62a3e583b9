/*
 * Prepares the parameters for logging in and resuming, and sends two of the calls. `Initialize`
 * installs a factory that adds the version of the local tables to the basic parameters.
 * `ResumeConnection` starts from the same factory, then adds what the client already has.
 * `Initialize` therefore has to run first for the version to be included.
 */
#include "game/core/api/auth_api.h"

#include "foundation/localization/localization_service.h"
#include "foundation/logging/logging.h"
#include "game/core/records/login_packet.h"
#include "game/core/tables/tech_tree_store.h"

namespace Pellory {
namespace {

// Shared by the factory, which sets this parameter, and `ResumeConnection`, which removes it, so
// that both use the same key.
constexpr const char* includeTechTreeKey = "include_tech_tree";

int TechTreeVersionForLogin() {
    const int version = TechTreeStore::VersionToUpdateFrom();
    // Version 0 asks for all tables, so this logs possible reasons.
    if (version == 0) {
        // The tables may be missing here, so the log entry reads their language only if they
        // exist.
        const AccessibleTechTree* tables = TechTreeStore::TryTables();
        Logging::Log(
            "Making auth call with version 0, tech tree is null: {0}, tech tree language: {1}, current language: {2}",
            !tables, tables ? tables->TechTreeLanguage() : std::nullopt, LocalizationService::CurrentLanguageCode());
    }
    return version;
}

// Extends the basic parameters instead of replacing them. The version is determined anew each
// time, so it matches the tables at the moment of the call.
class PelloryAuthParametersFactory : public BaseAuthParametersFactory {
public:
    AuthParameters CreateAuthParameters() const override {
        AuthParameters auth = BaseAuthParametersFactory::CreateAuthParameters();
        auth.parameters.Set("version", TechTreeVersionForLogin());
        auth.parameters.Set(includeTechTreeKey, false);
        return auth;
    }
};

} // namespace

void AuthAPI::Initialize() {
    authParametersFactory = New<PelloryAuthParametersFactory>();
}

void AuthAPI::ResumeConnection(const Dictionary<int, int>& lastNoticeIdsByCategory,
                               std::optional<int64_t> questLastUpdateDate,
                               const std::vector<int64_t>& existingCompetitionInstanceIds,
                               std::optional<int64_t> competitionLastUpdatedDate,
                               RemoteSuccessCallback<Ref<LoginPacket>> success, RemoteFailureCallback<> failure,
                               bool retry) {
    AuthParameters auth = authParametersFactory->CreateAuthParameters();
    // The call that resumes the session doesn't have this parameter.
    auth.parameters.Remove(includeTechTreeKey);
    // The parameter has to be removed before this line, because the data of the call is built from
    // `auth` here.
    const DictionaryRef data = auth.Build();
    data.Set("notices_last_id_map", ToJson(lastNoticeIdsByCategory));
    // Optional values are left out when there is nothing to report, so the server gets no null or
    // empty list for them. The map of notices is always sent, even if it is empty.
    if (questLastUpdateDate)
        data.Set("quests_last_update_date", questLastUpdateDate);
    if (!existingCompetitionInstanceIds.empty())
        data.Set("existing_competition_instance_ids", existingCompetitionInstanceIds);
    // The date is 0 if the client hasn't received any competition.
    if (competitionLastUpdatedDate.value_or(0) > 0)
        data.Set("competition_last_update_date", competitionLastUpdatedDate);
    // Uses the time limit for logging in instead of the usual one.
    Call(resumeConnectionPath, data, success, failure, {.retry = retry, .overwriteTimeout = LOGIN_TIMEOUT});
}

void AuthAPI::ShouldShowNuvoSignupInStore(RemoteSuccessCallback<Ref<ShowNuvoIdSignupPacket>> success,
                                          RemoteFailureCallback<> failure, bool retry) {
    Call("game/auth/should_show_nuvo_signup_in_store", {}, success, failure, {.retry = retry});
}

} // namespace Pellory
