#pragma once

#include "engine/scene/component.h"
#include "foundation/localization/localized_string.h"

namespace Engine {
struct SignInCredential;
}

namespace Nuvo {
class ILoginAuth;
}

namespace Pellory {

class LinkDisplaySetting;
struct AppleIdAuthentication;

/// Signs the player in with an Apple ID. Then it either links the current player to the Apple ID, or logs in with it.
class AppleLoginController : public Component {
public:
    static void Describe(Fields<AppleLoginController>& fields);

    void AttemptLink() { AppleLogin(/*isLogin=*/false); }
    /// Signs the player in with their Apple ID. Then logs in to the game with it if `isLogin` is true, and otherwise
    /// links the current player to it. Does nothing if the platform can't sign in with Apple.
    void AppleLogin(bool isLogin);
    void FullAppleLogin(bool isLogin);

    static Ref<ILoginAuth> GetAuthenticator(const AppleIdAuthentication& authentication);

    Ref<LinkDisplaySetting> settings;

private:
    void OnUpdate() override;

    Completion<void(const Ref<SignInCredential>&)> CreateSignInCallback(bool isLogin);
    void OnAppleLoginSuccess(const Ref<SignInCredential>& credential, bool isLogin);
    void OnAppleLoginFailure(const std::string& reason);
    void Link(const AppleIdAuthentication& authentication);
    static void LinkUsers(int selectedGameId, int selectedUserId, const AppleIdAuthentication& authentication);

    LocalizedString serviceName = "Apple ID";
    LocalizedString loginFailureErrorMessage = "Could not sign in with Apple ID.";
    LocalizedString loginFailureErrorMessageFormat = "Could not sign in with Apple ID: {0}";
};

} // namespace Pellory
