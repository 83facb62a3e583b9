/*
 * Maps the answers about logins and accounts to their keys. A LoginPacket also checks itself: once
 * its fields are read, a hook throws if the server reported an error, so code that reads one needs
 * no check of its own but must be ready for a DataError.
 */
#include "game/core/records/login_packet.h"

#include "game/core/records/client_configs.h"
#include "game/core/records/game_state.h"
#include "game/core/records/startup_notice.h"
#include "runtime/fields.h"

namespace Pellory {

void LoginPacket::Describe(Fields<LoginPacket>& fields) {
    // Adds the base packet's fields first. HasHome depends on them, because accessToken is not
    // declared in LoginPacket itself.
    fields.Inherit<BaseLoginPacket>()
        .Add("game_state", &LoginPacket::gameState)
        .Add("device_config", &LoginPacket::deviceConfig)
        .Add("startup_notice", &LoginPacket::startupNotice)
        .Add("asset_resolution_config", &LoginPacket::assetResolutionConfig)
        .Add("user", &LoginPacket::user)
        .Add("tech_tree_branch_info", &LoginPacket::techTreeBranchInfo)
        .Add("cluster_id", &LoginPacket::clusterId)
        .Add("exception", &LoginPacket::exception)
        .AfterRead(&LoginPacket::FailIfRefused);
}

void LoginPacket::FailIfRefused() {
    if (!exception.empty())
        throw DataError("The server has refused the login");
}

// Reads the same exception key as LoginPacket but has no AfterRead hook, so a refusal can be
// examined here without a throw.
void LoginFailurePacket::Describe(Fields<LoginFailurePacket>& fields) {
    fields.Add("exception", &LoginFailurePacket::exception).Add("code", &LoginFailurePacket::code);
}

void ShowNuvoIdSignupPacket::Describe(Fields<ShowNuvoIdSignupPacket>& fields) {
    fields.Add("should_show_nuvo_id_signup", &ShowNuvoIdSignupPacket::shouldShowNuvoIdSignup);
}

void EmailMeta::Describe(Fields<EmailMeta>& fields) {
    fields.Add("email", &EmailMeta::email)
        .Add("consented", &EmailMeta::consented)
        .Add("verified", &EmailMeta::verified);
}

} // namespace Pellory
