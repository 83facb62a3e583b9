#pragma once

#include "platform/device/stand_in.h"
#include "runtime/callback.h"

#include <optional>
#include <string>
#include <vector>

namespace Engine {

/// What a sign-in yields. It may also be a saved password, which is no `AppleIdCredential`.
struct SignInCredential : Object {};

struct AppleIdCredential : SignInCredential {
    struct PersonName {
        std::string givenName;
        std::string familyName;
    };

    /// UTF-8.
    std::string identityToken;
    std::optional<PersonName> fullName;
};

/// The local stand-in for signing in with an Apple ID. Its identity is drawn once for each server.
class AppleSignIn : public StandIn<AppleSignIn> {
public:
    using Success = Completion<void(const Ref<SignInCredential>&)>;
    /// The reason is for the player.
    using Failure = Completion<void(const std::string& reason)>;

    /// Without asking the player, so it fails until a `Login` has succeeded.
    void QuickLogin(Success success, Failure failure);
    /// Asks the player for their e-mail address and full name.
    void Login(Success success, Failure failure);
    /// Once a frame; the answers come in here.
    void DispatchAnswers();

    bool isSupported = true;
    /// While set, `Login` fails for this reason.
    std::optional<std::string> refusal;

private:
    std::vector<std::function<void()>> answers;
    bool isAuthorised = false;
};

} // namespace Engine
