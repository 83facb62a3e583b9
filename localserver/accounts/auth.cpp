#include "localserver/accounts/accounts.h"
#include "localserver/accounts/identities.h"
#include "localserver/accounts/startup_notices.h"
#include "localserver/accounts/tokens.h"
#include "localserver/core/feature.h"
#include "localserver/players/names.h"
#include "runtime/format.h"

namespace LocalServer {
namespace {

constexpr int starterAvatarId = 611;
constexpr int starterAvatarType = 1; // There is no other type.
/// How much time a client has to create a player for an account with a password or an Apple ID, after it has logged in
/// to this account.
constexpr int64_t secondsToCreatePlayer = 600;
/// The key of a member that accounts with a password or an Apple ID can have. It says when `LogInToIdentity` was last
/// called while the account had no player.
constexpr const char* timeOfLoginWithoutPlayerKey = "first_used";

void RequireClientSecret(const Call& call) {
    if (!AreSameSecret(call.Text("client_secret"), Accounts(call.state).ClientSecret()))
        throw Refusal("You can't log in here, because your game is set up for another server. Ask the person who runs "
                      "this server for help. (Error: wrong clientSecret)",
                      401);
}

std::string RequireDeviceId(const Call& call) {
    const auto information = call.Parsed<DictionaryRef>("client_information");
    for (const char* key : {"vantle_uuid", "android_id", "udid"}) {
        if (std::string id = information.Get(key).ToString(); !id.empty())
            return id;
    }
    throw Refusal("The game couldn't identify your device. Please restart the game.");
}

/// Returns the account of the client's device, and adds the account if it is missing. Adds a new refresh token to the
/// answer.
DictionaryRef LogInToDeviceAccount(Call& call) {
    const DictionaryRef account = Accounts(call.state).FindOrCreateForDevice(RequireDeviceId(call));
    call.answer["refresh_token"] = Accounts::IssueRefreshToken(account);
    return account;
}

DictionaryRef RequireAccountWithRefreshToken(const Call& call) {
    const auto account = Accounts(call.state).WithRefreshToken(call.Text("refresh_token"));
    if (!account)
        throw InvalidGrant("This login is no longer valid. Perhaps you've logged in on another device. Tap “Sign In” "
                           "to return to your home. If you tap “Play”, you may start a new home.");
    return *account;
}

/// Returns `identity`, an account with a password or an Apple ID. Adds a new refresh token to the answer.
DictionaryRef LogInToIdentity(Call& call, const DictionaryRef& identity) {
    // If this account has no player yet, the client can create one by `CreateUser`. That call needn't name the account,
    // but contains the device's id. So a digest of this id is saved in the account, to find it. The loop removes the
    // digest from the account of an earlier login, so that only this account is found.
    if (!identity.Contains("user_id")) {
        const std::string deviceDigest = DigestOf(RequireDeviceId(call));
        while (const auto earlier = Accounts(call.state).Find(Accounts::deviceCreatingPlayerKey, deviceDigest))
            earlier->Remove(Accounts::deviceCreatingPlayerKey);
        identity[Accounts::deviceCreatingPlayerKey] = deviceDigest;
        identity[timeOfLoginWithoutPlayerKey] = call.state.Now();
    }
    call.answer["refresh_token"] = Accounts::IssueRefreshToken(identity);
    return identity;
}

DictionaryRef LogInForNewPlayer(Call& call) {
    if (call.Has("refresh_token"))
        return RequireAccountWithRefreshToken(call);
    // Finds the account with a password or an Apple ID to which this device has logged in, and which had no player
    // then.
    const auto identity = Accounts(call.state).Find(Accounts::deviceCreatingPlayerKey, DigestOf(RequireDeviceId(call)));
    if (!identity)
        return LogInToDeviceAccount(call);
    // If the account has a player by now, the client has probably lost the answer to the call that created the player.
    // Otherwise, the login only counts for a while, because somebody else may use the device later.
    const bool hasAlreadyCreatedPlayer = identity->Contains("user_id");
    const bool hasJustLoggedIn =
        call.state.Now() < identity->Get(timeOfLoginWithoutPlayerKey).AsOrDefault<int64_t>() + secondsToCreatePlayer;
    return hasAlreadyCreatedPlayer || hasJustLoggedIn ? LogInToIdentity(call, *identity) : LogInToDeviceAccount(call);
}

DictionaryRef AccountForLogin(Call& call) {
    const std::string grant = call.Text("grant_type");
    if (grant == "urn:orvane:temporary:v1")
        return LogInToDeviceAccount(call);
    if (grant == "refresh_token")
        return RequireAccountWithRefreshToken(call);
    if (grant == "password")
        return LogInToIdentity(call, Identities(call.state).WithPassword(call.Text("username"), call.Text("password")));
    if (grant == "urn:orvane:appleid:v1") {
        const std::string token = call.Parsed<DictionaryRef>("client_information").Get("apple_id_token").ToString();
        return LogInToIdentity(call, Identities(call.state).FindOrCreateForAppleToken(token));
    }
    throw Refusal(
        Format("You can't log in this way. Please choose another way. (Error: unknown grant type {0})", grant));
}

void CreatePlayer(Call& call, const DictionaryRef& account) {
    const int id = call.state.NextNumber("user");
    const std::string name = call.Has("username") ? RequireNewName(call, "username", id) : UnusedName(call.state, id);
    account["user_id"] = id;
    call.state.Document("players", id)["user"] = DictionaryRef{
        {"user_id", id}, {"username", name}, {"avatar_id", starterAvatarId}, {"avatar_type", starterAvatarType}};
    call.state.game.SetUpNewPlayer(Player(call.state, id));
}

void AnswerWithLoginPacket(Call& call) {
    call.answer["user"] = call.Caller()["user"];
    if (const Value notice = StartupNoticeFor(call.Caller()); !notice.IsNull())
        call.answer["startup_notice"] = notice;
    call.state.game.FillLoginPacket(call);
}

/// If the account belongs to a device that has signed itself out, removes the player and the access token from the
/// account.
void DetachPlayerIfSignedOut(const DictionaryRef& account) {
    if (!account.Remove(Accounts::endsAtNextLogin))
        return;
    account.Remove("user_id");
    account.Remove("access_token_digest");
}

/// Logs the caller in with a new access token. The account's earlier token becomes invalid, and so do the tokens of
/// devices on which the player has signed out.
void StartSession(Call& call, const DictionaryRef& account) {
    call.invalidatesTokens = true; // Closes the sockets of devices whose tokens are no longer valid.
    // After a device has signed itself out, its token stays valid in a temporary account, in case the device must
    // repeat the call by which it signed out. Now the token becomes invalid.
    for (const DictionaryRef& other : Accounts(call.state).OfUser(account.At("user_id").As<int>()))
        DetachPlayerIfSignedOut(other);
    call.LogInAs(account.At("user_id").As<int>());
    call.answer["access_token"] = Accounts::IssueAccessToken(account);
    AnswerWithLoginPacket(call);
}

/// Logs the client in to an account. If the account has no player, the answer has no access token, and the client can
/// then create a player.
void LogIn(Call& call) {
    RequireClientSecret(call);
    const DictionaryRef account = AccountForLogin(call);
    // The refresh token of a device that has signed itself out no longer leads to the player.
    DetachPlayerIfSignedOut(account);
    if (!account.Contains("user_id"))
        return;
    // With this member, a repeated `CreateUser` finds the account by the device. After a login to the player, it must
    // no longer do so, because somebody else may use that device by now.
    account.Remove(Accounts::deviceCreatingPlayerKey);
    StartSession(call, account);
}

/// Creates a player and logs them in. The client repeats this call if it has lost the answer, so an account that
/// already has a player keeps it, unless the player has signed out on this device.
void CreateUser(Call& call) {
    RequireClientSecret(call);
    const DictionaryRef account = LogInForNewPlayer(call);
    DetachPlayerIfSignedOut(account);
    if (!account.Contains("user_id"))
        CreatePlayer(call, account);
    StartSession(call, account);
}

void ResumeConnection(Call& call) {
    RequireClientSecret(call);
    AnswerWithLoginPacket(call);
}

const Feature feature([](Game& game) {
    game.AddMember({.key = "user", .isInGameState = false});
    game.AddCall("game/auth/oauth/", LogIn, Access::Anyone);
    game.AddCall("game/auth/create_user/", CreateUser, Access::Anyone);
    game.AddCall("game/auth/resume_connection/", ResumeConnection);
});

} // namespace
} // namespace LocalServer
