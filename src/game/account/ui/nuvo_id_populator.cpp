#include "game/account/ui/nuvo_id_populator.h"

#include "app/auth/login_auth.h"
#include "engine/data/type_registry.h"
#include "engine/text/input_field.h"
#include "game/account/model/link_api.h"
#include "game/account/model/link_authentication.h"
#include "game/account/model/link_packets.h"
#include "game/account/ui/link_display_setting.h"
#include "game/account/ui/ui_link_service.h"
#include "game/common/player_facing_errors.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/page_link.h"
#include "runtime/regex.h"
#include "runtime/text.h"
#include "runtime/unicode.h"

namespace Pellory {
namespace {

bool IsEmailAddress(std::string_view text) {
    static const Regex address(R"(^[^\s@.<>(),;:][^\s@<>(),;:]*@[^\s@.<>(),;:]+(\.[^\s@.<>(),;:]+)*$)");
    return address.IsMatch(text);
}

} // namespace

void NuvoIdPopulator::Describe(Fields<NuvoIdPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>()
        .Add("emailInput", &NuvoIdPopulator::emailInput)
        .Add("passwordInput", &NuvoIdPopulator::passwordInput)
        .Add("rePasswordInput", &NuvoIdPopulator::rePasswordInput)
        .Add("settings", &NuvoIdPopulator::settings)
        .Add("forgotPasswordUrl", &NuvoIdPopulator::forgotPasswordUrl);
}

void NuvoIdPopulator::RuntimeInitialize() {
    AddCallback("on_toggle", &NuvoIdPopulator::OnToggle);
    AddCallback("on_create", &NuvoIdPopulator::OnCreateAccount);
    AddCallback("on_login", &NuvoIdPopulator::OnLogin);
    AddCallback("on_marketing_opt_in", &NuvoIdPopulator::OnMarketingOptIn);
    SetUpInput(*emailInput, maxEmailLength, &NuvoIdPopulator::CheckEmail);
    SetUpInput(*passwordInput, maxPasswordLength, &NuvoIdPopulator::CheckPassword);
    SetUpInput(*rePasswordInput, maxPasswordLength, &NuvoIdPopulator::CheckConfirmation);
    passwordInput->SetMasked(true);
    rePasswordInput->SetMasked(true);
}

void NuvoIdPopulator::SetUpInput(InputField& input, int limit, InputCheck check) {
    input.SetCharacterLimit(limit);
    const auto onValueChanged = [this](std::string) { ChangeWidgetData("is_input_valid", FindFirstError().empty()); };
    const auto onEndEdit = [this, check](std::string) { ChangeWidgetData("error_message", (this->*check)()); };
    input.onValueChanged.Add({this, onValueChanged});
    input.onEndEdit.Add({this, onEndEdit});
}

void NuvoIdPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, Optional(signInOnly), doLogin);
    isLogin = signInOnly;
}

void NuvoIdPopulator::StartRuntimePopulating() {
    widgetData["min_email_length"] = minEmailLength;
    widgetData["max_email_length"] = maxEmailLength;
    widgetData["min_password_length"] = minPasswordLength;
    widgetData["max_password_length"] = maxPasswordLength;
    widgetData["marketing_opt_in_initial"] = optInToMarketing;
    widgetData["forgot_password_params"] = PageLink(forgotPasswordUrl);
    ShowEmptyForm();
}

void NuvoIdPopulator::ShowEmptyForm() {
    for (const Handle<InputField>& input : {emailInput, passwordInput, rePasswordInput})
        input->SetText("");
    widgetData["is_login"] = isLogin;
    const bool canCreateAccount = !signInOnly;
    widgetData["show_create_toggle"] = isLogin && canCreateAccount;
    widgetData["error_message"] = "";
    widgetData["is_input_valid"] = false;
    SetDirty();
}

void NuvoIdPopulator::ChangeWidgetData(std::string_view key, const Value& value) {
    widgetData[key] = value;
    SetDirty();
}

std::string NuvoIdPopulator::Email() const {
    return std::string(Trim(emailInput->GetText()));
}

std::string NuvoIdPopulator::CheckEmail() const {
    return IsEmailAddress(Email()) ? "" : invalidEmailMessage.ToString();
}

std::string NuvoIdPopulator::CheckPassword() const {
    const int length = Utf16Length(passwordInput->GetText());
    if (isLogin)
        return length > 0 ? "" : emptyPasswordMessage.ToString();
    return length >= minPasswordLength ? "" : Format(invalidPasswordMessage, minPasswordLength);
}

std::string NuvoIdPopulator::CheckConfirmation() const {
    // Only the form for a new account asks for the password twice.
    const bool isValid = isLogin || rePasswordInput->GetText() == passwordInput->GetText();
    return isValid ? "" : passwordConfirmErrorMessage.ToString();
}

std::string NuvoIdPopulator::FindFirstError() const {
    for (const std::string& error : {CheckEmail(), CheckPassword(), CheckConfirmation()}) {
        if (!error.empty())
            return error;
    }
    return "";
}

bool NuvoIdPopulator::EnsureInputIsValid() const {
    const std::string error = FindFirstError();
    if (!error.empty())
        ShowErrorMessageToPlayer(error);
    return error.empty();
}

void NuvoIdPopulator::OnToggle() {
    isLogin = !isLogin;
    ShowEmptyForm();
}

void NuvoIdPopulator::OnMarketingOptIn(bool optsIn) {
    optInToMarketing = optsIn;
    // Null makes the check box keep the state that the player has chosen.
    widgetData["marketing_opt_in_initial"] = nullptr;
}

void NuvoIdPopulator::OnCreateAccount() {
    if (EnsureInputIsValid())
        NuvoIdLinkAPI::CreateAccount(Email(), passwordInput->GetText(), optInToMarketing,
                                     {this, &NuvoIdPopulator::OnAccountCreated}, GetPlayerFacingFailureCallback(),
                                     /*retry=*/true);
}

void NuvoIdPopulator::OnAccountCreated(const Value&) {
    PelloryToastManager::Instance().ShowToastToPlayer(ToastType::NuvoIdCreationSuccess, createSuccessMessage);
    DismissView();
}

void NuvoIdPopulator::OnLogin() {
    if (!EnsureInputIsValid())
        return;
    // Without `signInOnly`, the player is already logged in, and can link the account.
    if (signInOnly)
        doLogin(New<PasswordLogin>(Email(), passwordInput->GetText()));
    else
        Link({Email(), passwordInput->GetText()});
}

// Requests the players whom the server offers for this Nuvo ID. `AttemptLinkingUser` chooses one of them, and calls
// `LinkUsers` if the player agrees.
void NuvoIdPopulator::Link(const NuvoIdAuthentication& authentication) {
    const auto offerLink = [this, authentication](const Ref<LinkSelectionPacket>& linkablePlayers) {
        UILinkService::AttemptLinkingUser(
            linkablePlayers, [authentication](int gameId, int userId) { LinkUsers(gameId, userId, authentication); },
            serviceName, *settings);
    };
    NuvoIdLinkAPI::GetSelections(authentication, {this, offerLink}, GetPlayerFacingFailureCallback(), /*retry=*/true);
}

void NuvoIdPopulator::LinkUsers(int selectedGameId, int selectedUserId, const NuvoIdAuthentication& authentication) {
    const Ref<ILoginAuth> login = New<PasswordLogin>(authentication.username, authentication.password);
    NuvoIdLinkAPI::LinkUsers(
        authentication, {{selectedGameId, selectedUserId}},
        [login](const Value&) { UILinkService::RestartWithLogin(login); }, GetPlayerFacingFailureCallback(),
        /*retry=*/true);
}

const Registration nuvoIdPopulator([](TypeRegistry& types) { types.Add<NuvoIdPopulator>(); });

} // namespace Pellory
