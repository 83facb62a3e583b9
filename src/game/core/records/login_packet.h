#pragma once

#include "app/stores/base_records.h"

#include <optional>
#include <vector>

namespace Pellory {

struct AssetResolutionConfig;
struct DeviceConfig;
struct GameState;
struct StartupNotice;

/// The server's answer to a login, and to a call that resumes the session.
struct LoginPacket : BaseLoginPacket {
    Ref<GameState> gameState;
    Ref<DeviceConfig> deviceConfig;
    Ref<StartupNotice> startupNotice;
    Ref<AssetResolutionConfig> assetResolutionConfig;
    Ref<GameUser> user;
    /// The tables that the client must download after the login. Each inner list contains the tables of one download,
    /// and the downloads follow this order.
    std::vector<std::vector<std::string>> techTreeBranchInfo;
    int clusterId = 0;

    static void Describe(Fields<LoginPacket>& fields);

    /// Without a home, the player receives no access token yet.
    bool HasHome() const { return !accessToken.empty(); }

private:
    /// Throws if the answer contains an error, because some servers refuse a login with an HTTP status that means
    /// success.
    void FailIfRefused();

    std::string exception;
};

struct LoginFailurePacket : Object {
    /// The value of `code` if the player of this account is already playing.
    static constexpr const char* ACTIVE_USER_EXISTS = "active_user_exists";
    /// The value of `code` if the server doesn't accept the credentials.
    static constexpr const char* INVALID_GRANT = "invalid_grant";

    std::string exception;
    std::string code;

    static void Describe(Fields<LoginFailurePacket>& fields);
};

struct ShowNuvoIdSignupPacket : Object {
    bool shouldShowNuvoIdSignup = false;

    static void Describe(Fields<ShowNuvoIdSignupPacket>& fields);
};

/// The e-mail address of an account.
struct EmailMeta : Object {
    std::string email;
    std::optional<bool> consented;
    std::optional<bool> verified;

    static void Describe(Fields<EmailMeta>& fields);
};

} // namespace Pellory
