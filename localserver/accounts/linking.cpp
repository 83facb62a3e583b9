#include "localserver/accounts/accounts.h"
#include "localserver/accounts/identities.h"
#include "localserver/accounts/tokens.h"
#include "localserver/core/feature.h"
#include "runtime/format.h"

namespace LocalServer {
namespace {

constexpr const char* gameId = "1";
constexpr int maxEmailLength = 254;

DictionaryRef PasswordIdentity(Call& call) {
    return Identities(call.state).WithPassword(call.Text("username"), call.Text("password"));
}

DictionaryRef AppleIdentity(Call& call) {
    return Identities(call.state).FindOrCreateForAppleToken(call.Text("apple_id_token"));
}

/// Returns the id of the player to whom this identity (an email account or an Apple ID) is linked. If it isn't linked
/// yet, returns the caller's id, because the caller can then link it.
int LinkedUserOrCaller(const Call& call, const DictionaryRef& identity) {
    return identity.Get("user_id").AsOr<int>(call.UserId());
}

void GetSelections(Call& call, const DictionaryRef& identity) {
    const Player playerToLink(call.state, LinkedUserOrCaller(call, identity));
    call.answer["link_selections"] = DictionaryRef{{gameId, ListRef{playerToLink["user"]}}};
}

/// Makes sure that no device can go on using the account without logging in again.
void EndLogins(const DictionaryRef& account) {
    for (const char* key :
         {"access_token_digest", "refresh_token_digest", Accounts::deviceCreatingPlayerKey, Accounts::endsAtNextLogin})
        account.Remove(key);
}

/// Links an identity (an email account or an Apple ID) to the caller's home. If it is already linked to a home, only
/// checks that this is the one that the client has chosen.
void LinkIdentityToHome(Call& call, const DictionaryRef& identity) {
    const int userIdToLink = LinkedUserOrCaller(call, identity);
    // The client sends the chosen home by game, and this server has only one game. The home is the one that
    // `GetSelections` named, but another player may have linked the account since then.
    const Value userIdChosenInClient = call.Parsed<DictionaryRef>("user_id_selection_map").Get(gameId);
    if (userIdChosenInClient != Value(userIdToLink))
        throw Refusal("This account is already linked to another home, so your home wasn't linked. To see whose home "
                      "that is, log in to the account again.");
    const bool isAlreadyLinked = identity.Contains("user_id");
    if (!isAlreadyLinked) {
        for (const DictionaryRef& linkedIdentity : Identities(call.state).LinkedTo(userIdToLink)) {
            if (linkedIdentity.At("channel") == identity.At("channel"))
                throw Refusal(
                    Format("Your home is already linked to another account: {0}.", linkedIdentity.At("name")));
        }
        // From now on, this identity gives access to the caller's home. Somebody else may have logged in with it
        // before.
        EndLogins(identity);
    }
    identity["user_id"] = userIdToLink;
}

void CreateAccount(Call& call) {
    const DictionaryRef account =
        Identities(call.state).Register(call.Text("username", maxEmailLength), call.Text("password"));
    account["consented"] = call.Bool("consented_to_marketing");
}

std::optional<DictionaryRef> EmailAccount(const Call& call) {
    for (const DictionaryRef& identity : Identities(call.state).LinkedTo(call.UserId())) {
        if (identity.Contains("email"))
            return identity;
    }
    return std::nullopt;
}

void GetLinkDisplayInfo(Call& call) {
    const DictionaryRef namesByLoginType = DictionaryAt(call.answer, "user_link_info");
    for (const DictionaryRef& identity : Identities(call.state).LinkedTo(call.UserId()))
        namesByLoginType.Set(identity.At("channel").ToString(), identity.At("name"));
    // In their settings, clients offer marketing emails only for a verified address. The server doesn't verify
    // addresses.
    if (const auto account = EmailAccount(call))
        call.answer["email_meta"] = DictionaryRef{
            {"email", account->At("email")}, {"consented", account->Get("consented")}, {"verified", true}};
}

void UpdateMarketingConsent(Call& call) {
    const auto account = EmailAccount(call);
    if (!account)
        throw Refusal("Your home isn't linked to an email address yet. First create an account and log in to it.");
    account->Set("consented", call.Bool("consented"));
}

/// Signs out the device that uses this account. If this is the device that makes the call, its tokens stay valid for
/// now, so that it can repeat the call if it loses the answer.
void SignOut(Call& call, const DictionaryRef& account) {
    call.invalidatesTokens = true; // Closes the sockets of devices whose tokens are no longer valid.
    const bool isDeviceOfCaller = account.Get("access_token_digest") == Value(DigestOf(call.request.accessToken));
    const DictionaryRef accountWithSameTokens{{"user_id", call.UserId()},
                                              {"access_token_digest", account.Get("access_token_digest")},
                                              {"refresh_token_digest", account.Get("refresh_token_digest")},
                                              {Accounts::endsAtNextLogin, true}};
    EndLogins(account);
    // Keeps the caller's tokens valid. They get an account of their own, from which a later login can remove the
    // player. A linked account must not lose its player in this way.
    if (isDeviceOfCaller)
        Accounts(call.state).Create(accountWithSameTokens);
}

/// Signs the player out on all devices. From then on, the player can log in only with a linked account.
void SignOutOnAllDevices(Call& call) {
    if (Identities(call.state).LinkedTo(call.UserId()).empty())
        throw Refusal(
            "Link your home to an account before you disconnect this device. Otherwise you can't return to your home.");
    if (call.Has("push_token"))
        call.Caller().Rows("push_tokens").Remove(call.Text("push_token"));
    for (const DictionaryRef& account : Accounts(call.state).OfUser(call.UserId())) {
        SignOut(call, account);
        // Keeps linked accounts, with which the player can return.
        const bool isLinkedAccount = account.Contains("channel");
        if (!isLinkedAccount)
            account.Remove("user_id");
    }
}

/// Deletes the player, and signs them out on all devices. The client begins a new game when it restarts.
void DeletePlayer(Call& call, const Player& player) {
    for (const DictionaryRef& account : Accounts(call.state).OfUser(player.Id())) {
        SignOut(call, account);
        account.Remove("user_id");
    }
    call.state.game.CleanUpAfter(player);
    player["is_deleted"] = true;
}

void AddIdentity(Game& game, const std::string& prefix, DictionaryRef (*identify)(Call&)) {
    game.AddCall(prefix + "get_selections/", [identify](Call& call) { GetSelections(call, identify(call)); });
    game.AddCall(prefix + "link_users/", [identify](Call& call) { LinkIdentityToHome(call, identify(call)); });
}

const Feature feature([](Game& game) {
    AddIdentity(game, "game/link/nuvo_", PasswordIdentity);
    AddIdentity(game, "game/link/apple_", AppleIdentity);
    game.AddCall("game/link/nuvo_create_account/", CreateAccount);
    game.AddCall("game/link/get_link_display_info/", GetLinkDisplayInfo);
    game.AddCall("game/link/update_marketing_consent/", UpdateMarketingConsent);
    game.AddCall("game/link/disconnect_current_device/", SignOutOnAllDevices);
    game.AddCall("game/account_deletion/request_user_account_deletion/", DeletePlayer);
});

} // namespace
} // namespace LocalServer
