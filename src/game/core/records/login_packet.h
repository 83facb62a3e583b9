#pragma once

#include "app/stores/base_records.h"

#include <optional>
#include <vector>

namespace Pellory {

struct AssetResolutionConfig;
struct DeviceConfig;
struct GameState;
struct StartupNotice;

/// The answer to a login, and to resuming a connection.
struct LoginPacket : BaseLoginPacket {
    Ref<GameState> gameState;
    Ref<DeviceConfig> deviceConfig;
    Ref<StartupNotice> startupNotice;
    Ref<AssetResolutionConfig> assetResolutionConfig;
    Ref<GameUser> user;
    /// The downloads to make, in order; each names the tables of one branch.
    std::vector<std::vector<std::string>> techTreeBranchInfo;
    int clusterId = 0;

    static void Describe(Fields<LoginPacket>& fields);

private:
    /// Some server refuses with a status of success.
    void FailIfRefused();

    std::string exception;
};

struct LoginFailurePacket : Object {
    /// The account's user is already playing.
    static constexpr const char* ACTIVE_USER_EXISTS = "active_user_exists";
    /// The credentials will never be accepted again. Any other refusal is one for the moment.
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
