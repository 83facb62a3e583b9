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
/// Enough for a client that has to try again.
constexpr int64_t secondsToCreate = 600;

void RequireClientSecret(const Call& call) {
    if (!AreSameSecret(call.Text("client_secret"), Accounts(call.state).ClientSecret()))
        throw Refusal("The client secret is wrong.", 401);
}

std::string DeviceId(const Call& call) {
    const auto information = call.Parsed<ValueDictionary>("client_information");
    for (const char* key : {"vantle_uuid", "android_id", "udid"}) {
        if (std::string id = information.Get(key).ToString(); !id.empty())
            return id;
    }
    throw Refusal("The device has no identifier.");
}

ValueDictionary AccountOfDevice(Call& call) {
    const ValueDictionary account = Accounts(call.state).OfDevice(DeviceId(call));
    call.answer["refresh_token"] = Accounts::IssueRefreshToken(account);
    return account;
}

ValueDictionary AccountOfRefreshToken(const Call& call) {
    const auto account = Accounts(call.state).WithRefreshToken(call.Text("refresh_token"));
    if (!account)
        throw InvalidGrant("This login is no longer valid. You may have signed in again, or your account was used on "
                           "another device. Sign in to your account, or press Play.");
    return *account;
}

ValueDictionary AccountOfIdentity(Call& call, const ValueDictionary& identity) {
    // The call that creates its player will name only the device. It comes at once, and from whoever has signed in
    // last.
    if (!identity.Contains("user_id")) {
        const std::string device = DigestOf(DeviceId(call));
        while (const auto earlier = Accounts(call.state).Find("first_device_digest", device))
            earlier->Remove("first_device_digest");
        identity["first_device_digest"] = device;
        identity["first_used"] = call.state.Now();
    }
    call.answer["refresh_token"] = Accounts::IssueRefreshToken(identity);
    return identity;
}

ValueDictionary AccountForNewPlayer(Call& call) {
    if (call.Has("refresh_token"))
        return AccountOfRefreshToken(call);
    const auto identity = Accounts(call.state).Find("first_device_digest", DigestOf(DeviceId(call)));
    // One that has its player already is asked for again, because the answer was lost.
    const bool isMeant = identity && (identity->Contains("user_id") ||
                                      call.state.Now() < identity->Get("first_used").AsOr<int64_t>() + secondsToCreate);
    return isMeant ? AccountOfIdentity(call, *identity) : AccountOfDevice(call);
}

ValueDictionary AccountOfGrant(Call& call) {
    const std::string grant = call.Text("grant_type");
    if (grant == "urn:orvane:temporary:v1")
        return AccountOfDevice(call);
    if (grant == "refresh_token")
        return AccountOfRefreshToken(call);
    if (grant == "password")
        return AccountOfIdentity(call,
                                 Identities(call.state).WithPassword(call.Text("username"), call.Text("password")));
    if (grant == "urn:orvane:appleid:v1") {
        const std::string token = call.Parsed<ValueDictionary>("client_information").Get("apple_id_token").ToString();
        return AccountOfIdentity(call, Identities(call.state).OfAppleToken(token));
    }
    throw Refusal(Format("The local server does not know the grant type {0}", grant));
}

void CreatePlayer(Call& call, const ValueDictionary& account) {
    const int id = call.state.NextId("user");
    const std::string name = call.Has("username") ? NewName(call, "username", id) : SpareName(call.state, id);
    account["user_id"] = id;
    call.state.Document("players", id)["user"] =
        ValueDictionary{{"user_id", id}, {"username", name}, {"avatar_id", starterAvatarId}, {"avatar_type", 1}};
    call.state.game.CompletePlayer(Player(call.state, id));
}

void AnswerWithLoginPacket(Call& call) {
    call.answer["user"] = call.Caller()["user"];
    if (const Value notice = StartupNoticeFor(call.Caller()); !notice.IsNull())
        call.answer["startup_notice"] = notice;
    call.state.game.FillLoginPacket(call);
}

/// A device that was disconnected has no player from now on.
void EndIfDisconnected(const ValueDictionary& account) {
    if (!account.Remove(Accounts::endsAtNextLogin))
        return;
    account.Remove("user_id");
    account.Remove("access_token_digest");
}

/// It ends the account's earlier one, and that of a device which was disconnected and has not restarted since.
void StartSession(Call& call, const ValueDictionary& account) {
    call.endsSessions = true;
    for (const ValueDictionary& other : Accounts(call.state).OfUser(account.At("user_id").As<int>()))
        EndIfDisconnected(other);
    call.LogInAs(account.At("user_id").As<int>());
    call.answer["access_token"] = Accounts::IssueAccessToken(account);
    AnswerWithLoginPacket(call);
}

/// An account without a player gets no access token, which tells the client to create one.
void LogIn(Call& call) {
    RequireClientSecret(call);
    const ValueDictionary account = AccountOfGrant(call);
    EndIfDisconnected(account);
    if (!account.Contains("user_id"))
        return;
    // From now on that device is like any other.
    account.Remove("first_device_digest");
    StartSession(call, account);
}

/// The client repeats this when an answer is lost, so an account that has a player keeps it.
void CreateUser(Call& call) {
    RequireClientSecret(call);
    const ValueDictionary account = AccountForNewPlayer(call);
    EndIfDisconnected(account);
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
