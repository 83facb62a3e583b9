#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"

namespace Engine {
class InputField;
}

namespace Nuvo {
class PasswordLogin;
}

namespace Pellory {

class LinkDisplaySetting;
struct NuvoIdAuthentication;

/// Lets the player create a Nuvo account, link their home to an existing one, or sign in with one on the splash screen.
/// Without arguments, the view first shows the form for a new account.
class NuvoIdPopulator : public ViewWidgetPopulator {
public:
    using LoginDelegate = Callback<void(const Ref<PasswordLogin>&)>;

    /// If `signInOnly` is true, the view only passes the player's e-mail address and password to `doLogin`.
    static ListRef BuildArgs(bool signInOnly, const LoginDelegate& doLogin) { return {signInOnly, doLogin}; }

    static void Describe(Fields<NuvoIdPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    /// A function that checks an input. It returns an error message for the player, or an empty text if the input is
    /// valid.
    using InputCheck = std::string (NuvoIdPopulator::*)() const;

    void SetUpInput(InputField& input, int limit, InputCheck check);
    void ShowEmptyForm();
    void ChangeWidgetData(std::string_view key, const Value& value);

    /// Returns the e-mail address without the spaces around it, which some keyboards add.
    std::string Email() const;
    std::string CheckEmail() const;
    std::string CheckPassword() const;
    std::string CheckConfirmation() const;
    std::string FindFirstError() const;
    /// Returns whether all inputs are valid. If not, shows the player why.
    bool EnsureInputIsValid() const;

    void OnToggle();
    void OnMarketingOptIn(bool optsIn);
    void OnCreateAccount();
    void OnAccountCreated(const Value&);
    void OnLogin();
    void Link(const NuvoIdAuthentication& authentication);
    static void LinkUsers(int selectedGameId, int selectedUserId, const NuvoIdAuthentication& authentication);

    Handle<InputField> emailInput;
    Handle<InputField> passwordInput;
    Handle<InputField> rePasswordInput;
    int minEmailLength = 3;
    int maxEmailLength = 50;
    int minPasswordLength = 6;
    int maxPasswordLength = 50;
    LocalizedString serviceName = "Nuvo Account";
    LocalizedString invalidEmailMessage = "Not a valid email. Please try again.";
    LocalizedString invalidPasswordMessage = "Password must be greater than {0} characters";
    LocalizedString emptyPasswordMessage = "Password cannot be empty";
    LocalizedString passwordConfirmErrorMessage = "Passwords don't match";
    LocalizedString createSuccessMessage = "Thank you for creating an account with us!";
    Ref<LinkDisplaySetting> settings;
    std::string forgotPasswordUrl;

    bool isLogin = false;
    bool optInToMarketing = true;
    bool signInOnly = false;
    LoginDelegate doLogin;
};

} // namespace Pellory
