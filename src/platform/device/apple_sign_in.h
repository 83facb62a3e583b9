#pragma once

#include "platform/device/stand_in.h"
#include "runtime/callback.h"

#include <optional>
#include <string>
#include <vector>

namespace Engine {

/// The base of `AppleIdCredential`, which is the only credential that `AppleSignIn` returns.
struct SignInCredential : Object {};

struct AppleIdCredential : SignInCredential {
    struct PersonName {
        std::string givenName;
        std::string familyName;
    };

    /// A text in UTF-8 that proves to the server who has signed in.
    std::string identityToken;
    std::optional<PersonName> fullName;
};

/// A local stand-in for Apple's service for signing in. It makes up a random identity for each server. The identity is
/// saved, so it is the same at later sign-ins.
class AppleSignIn : public StandIn<AppleSignIn> {
public:
    using Success = Completion<void(const Ref<SignInCredential>&)>;
    /// `reason` is a text that the player may see.
    using Failure = Completion<void(const std::string& reason)>;

    /// Signs in without asking the player. This fails unless the latest `Login` since the launch has succeeded.
    void QuickLogin(Success success, Failure failure);
    /// Signs in. On a real device, the system asks whether the game may know the player's e-mail address and full name.
    void Login(Success success, Failure failure);
    /// Runs the callbacks of the sign-ins that have ended. This must be called in every frame.
    void DispatchAnswers();

    bool isSupported = true;
    /// If this is set, `Login` fails for this reason.
    std::optional<std::string> refusal;

private:
    std::vector<std::function<void()>> answers;
    bool isAuthorised = false;
};

} // namespace Engine
