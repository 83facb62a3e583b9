#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "game/account/model/forum_utility.h"
#include "game/account/model/helpshift_manager.h"
#include "game/account/model/link_api.h"
#include "game/account/model/link_packets.h"
#include "game/account/ui/account_deletion_populator.h"
#include "game/boot/pellory_application.h"
#include "game/chat/model/block_store.h"
#include "game/common/player_facing_errors.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/alert_popup_controller.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/common/ui/page_link.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/common/ui/widgets/slider_widget_data_factory.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/core/records/discord_setting.h"
#include "game/core/records/pellory_config.h"
#include "game/core/records/user.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/preference_store.h"
#include "game/core/stores/user_store.h"
#include "game/core/tables/accessible_tech_tree.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/records/world.h"
#include "platform/build_info.h"
#include "platform/device/ad_service.h"
#include "platform/device/apple_sign_in.h"
#include "platform/device/crash_reporter.h"
#include "platform/device/url_opener.h"
#include "platform/runtime_platform.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Shows the settings of this device and of the player's account.
class SettingsPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<SettingsPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void AddCallbacks() override;
    void DesignerInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void PopulateBuildInfo();

    void OnBlockedUsersUpdate();
    void PopulateVolumes();
    void OnMasterSliderChanged(float value);
    void OnMusicSliderChanged(float value);

    void LoadLinkedAccounts();
    void OnLinkedAccountsLoaded(const LinkDisplayInfoPacket& packet);
    void PopulateEmail();
    void OnMarketingOptIn(bool optsIn);
    void OnConsentUpdated(bool consented);

    void OnDeviceDisconnect();
    void DisconnectDevice();

    ViewLayerPair accountDeletionView;
    ViewLayerPair citiesView;
    ViewLayerPair transferInfoView;
    ViewLayerPair accountView;
    ViewLayerPair blockListView;
    ViewLayerPair logView;
    Ref<DiscordSetting> discordSetting;
    std::string siteUrl;
    std::string termsUrl;
    std::string privacyUrl;
    std::string reportUrl;
    LocalizedString linkDisplayErrorMessage = "Failed to get account info";
    LocalizedString optedInToEmailCommunicationMessage = "Successfully opted in to email communications.";
    LocalizedString optedOutOfEmailCommunicationMessage = "Successfully opted out of email communications.";
    LocalizedString disconnectConfirmationTitle = "Are you sure?";
    LocalizedString disconnectConfirmationMessage =
        "Do you want to disconnect this device?\n\n'Confirm' will unlink your account for a fresh game on this device, "
        "but don't worry, your existing game data stays safe with your login.\n\n'Cancel' to continue with your "
        "current "
        "account.\n\n";
    LocalizedString disconnectConfirmationYes = "Confirm";

    /// Whether the player's e-mail address is verified, and whether they want marketing e-mails. Null unless the server
    /// has sent this.
    Ref<EmailMeta> emailMeta;
};

constexpr const char* testExceptionMessage =
    "This is a developer-only test exception. If you're seeing this, something has gone wrong. Please file a support "
    "ticket.";

bool IsOnDevice() {
    return CurrentPlatform() != RuntimePlatform::Desktop;
}

void Crash() {
    CrashReporter::Instance().RecordException(testExceptionMessage);
    std::abort();
}

void PretendToCrash() {
    AlertPopupController::Instance().Show("Crash", "This simulates a crash for engineers to test stuffs.",
                                          "Huh, Cool!");
}

Completion<> CallbackToPresent(const ViewLayerPair& view, const ListRef& args = {}) {
    return [&view, args] { ViewManager::Instance().PresentView(view, args); };
}

DictionaryRef DescribeLinkedAccount(const std::string& name) {
    return {{"account_username_text", name}, {"is_signed_in", !name.empty()}};
}

std::string Percentage(float volume) {
    return LocalizationUtility::FormatPercentage(volume, /*minDecimalDigits=*/1, /*maxDecimalDigits=*/0);
}

} // namespace

void SettingsPopulator::Describe(Fields<SettingsPopulator>& fields) {
    using Self = SettingsPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("accountDeletionView", &Self::accountDeletionView)
        .Add("citiesView", &Self::citiesView)
        .Add("transferInfoView", &Self::transferInfoView)
        .Add("accountView", &Self::accountView)
        .Add("blockListView", &Self::blockListView)
        .Add("logView", &Self::logView)
        .Add("discord", &Self::discordSetting)
        .Add("siteUrl", &Self::siteUrl)
        .Add("termsUrl", &Self::termsUrl)
        .Add("privacyUrl", &Self::privacyUrl)
        .Add("reportUrl", &Self::reportUrl)
        .Add("linkDisplayErrorMessage", &Self::linkDisplayErrorMessage)
        .Add("optedInMessage", &Self::optedInToEmailCommunicationMessage)
        .Add("optedOutMessage", &Self::optedOutOfEmailCommunicationMessage)
        .Add("disconnectTitle", &Self::disconnectConfirmationTitle)
        .Add("disconnectMessage", &Self::disconnectConfirmationMessage)
        .Add("disconnectConfirm", &Self::disconnectConfirmationYes);
}

// This also runs in previews, unlike `RuntimeInitialize`.
void SettingsPopulator::AddCallbacks() {
    AddCallback("on_delete_account",
                CallbackToPresent(accountDeletionView, AccountDeletionPopulator::BuildArgs(/*canDelete=*/true)));
    AddCallback("on_delete_account_info",
                CallbackToPresent(accountDeletionView, AccountDeletionPopulator::BuildArgs(/*canDelete=*/false)));
    AddCallback("on_discord", [this] { UrlOpener::Open(discordSetting->inviteUrl); });
    AddCallback("on_forum", &ForumUtility::OpenForum);
    AddCallback("on_report", [this] { UrlOpener::Open(reportUrl); });
    AddCallback("on_debug_video", [] { AdService::Current().ShowMediationDebugger(); });
}

void SettingsPopulator::RuntimeInitialize() {
    using Self = SettingsPopulator;
    AddCallback("on_master_slider_changed", &Self::OnMasterSliderChanged);
    AddCallback("on_music_slider_changed", &Self::OnMusicSliderChanged);
    AddCallback("on_marketing_opt_in", &Self::OnMarketingOptIn);
    AddCallback("on_device_disconnect", &Self::OnDeviceDisconnect);
    AddCallback("on_helpshift", [] { HelpshiftManager::Instance().ShowHelp(); });
    AddCallback("on_view_other_cities", CallbackToPresent(citiesView));
    AddCallback("on_present_transfer_info", CallbackToPresent(transferInfoView));
    AddCallback("on_link_account", CallbackToPresent(accountView));
    AddCallback("on_block_list", CallbackToPresent(blockListView));
    AddCallback("on_show_logs", CallbackToPresent(logView));
    AddCallback("on_crash", &Crash);
    widgetData["is_email_verified"] = false; // Until the linked accounts are loaded.
}

void SettingsPopulator::DesignerInitialize() {
    ViewWidgetPopulator::DesignerInitialize();
    AddCallback("on_crash", &PretendToCrash);
}

void SettingsPopulator::RuntimeSetup(const ListRef& /*args*/) {
    const Ref<User> user = UserStore::Instance().GetGameUser();
    widgetData["avatar"] = AvatarWidgetPopulator::PopulateWidgetData(user->avatarId);
    widgetData["username_text"] = UserExtension::GetFormattedUsername(*user);
    widgetData["is_delete_enabled"] = true;
    widgetData["terms_link_args"] = PageLink(termsUrl);
    widgetData["privacy_link_args"] = PageLink(privacyUrl);
    widgetData["webpage_link_args"] = PageLink(siteUrl);
    widgetData["has_report_page"] = UrlOpener::HasPage(reportUrl);
    widgetData["has_community_page"] = UrlOpener::HasPage(discordSetting->inviteUrl);
    widgetData["is_help_enabled"] = HelpshiftManager::CanShowHelp();
    widgetData["is_forum_enabled"] = ConfigStore::Config().forumEnabled;
    widgetData["is_apple_id_enabled"] = AppleSignIn::Current().isSupported && !IsDebugBuild();
    // `OnLinkedAccountsLoaded` fills these two when the accounts have arrived.
    for (const char* service : {"nuvo_id", "apple_id"})
        widgetData[service] = DictionaryRef();
    widgetData["is_device_disconnect_enabled"] = false;
    widgetData["is_realm_transfer_unfolded"] = UnfoldingService::IsUnfolded(
        "REALM_TRANSFER", /*level=*/1, /*respectOverrides=*/true, /*isUnfoldedIfKeyMissing=*/false);
    const RealmStore& realm = RealmStore::Instance();
    widgetData["current_city_name"] = realm.CurrentWorld() ? realm.CurrentWorld()->name : "";
    widgetData["current_city_id"] = realm.CurrentWorldId();
    PopulateBuildInfo();
}

void SettingsPopulator::PopulateBuildInfo() {
    const PelloryApplication& application = PelloryApplication::Instance();
    // The button that crashes the game tests the crash reports, and these need the analytics service. The view only
    // shows the button if `is_log_enabled` is true as well.
    widgetData["is_crash_enabled"] = (IsDebugBuild() || !IsOnDevice()) && application.IsAnalyticsServiceEnabled();
    // Shows the button that opens the test screen of the advertising service.
    widgetData["is_debug_video_enabled"] = IsDebugBuild() && IsOnDevice();
    widgetData["is_log_enabled"] = IsDebugBuild();
    widgetData["version_number_text"] = application.ClientVersion();
    widgetData["techtree_version_number_text"] = ToText(TechTreeStore::Tables().Version());
    widgetData["build_git_commit_text"] = BuildCommit();
    const std::string& assetCommit = PelloryConfig::Instance().addressablesGitHashOverride;
    widgetData["asset_git_commit_text"] = assetCommit.empty() ? BuildCommit() : assetCommit;
}

void SettingsPopulator::StartRuntimePopulating() {
    LoadLinkedAccounts();
    CallNowAndOnChange(&SettingsPopulator::OnBlockedUsersUpdate, BlockStore::Instance().blockedUsers);
    PopulateVolumes();
}

void SettingsPopulator::OnBlockedUsersUpdate() {
    widgetData["block_count_text"] =
        LocalizationUtility::FormatDecimal(BlockStore::Instance().blockedUsers.Count(), NameOfNumber::k_KILO);
}

void SettingsPopulator::PopulateVolumes() {
    const PreferenceStore& preferences = PreferenceStore::Instance();
    const float masterVolume = preferences.MasterVolumeAmount();
    const float musicVolume = preferences.MusicVolumeAmount();
    widgetData["master_slider"] =
        SliderWidgetDataFactory::PopulateSliderWidget(/*data=*/{}, /*minimum=*/0, /*maximum=*/1, masterVolume);
    widgetData["music_slider"] =
        SliderWidgetDataFactory::PopulateSliderWidget(/*data=*/{}, /*minimum=*/0, /*maximum=*/1, musicVolume);
    widgetData["master_value"] = Percentage(masterVolume);
    widgetData["music_value"] = Percentage(musicVolume);
    SetDirty();
}

void SettingsPopulator::OnMasterSliderChanged(float value) {
    PreferenceStore::Instance().SetMasterVolumeAmount(value);
    PopulateVolumes();
}

void SettingsPopulator::OnMusicSliderChanged(float value) {
    PreferenceStore::Instance().SetMusicVolumeAmount(value);
    PopulateVolumes();
}

void SettingsPopulator::LoadLinkedAccounts() {
    const auto onFailure = [message = linkDisplayErrorMessage](const Value&, const std::string&) {
        PelloryToastManager::Instance().ShowToastToPlayer(ToastType::GetLinkDisplayInfoError, message);
    };
    LinkAPI::GetLinkDisplayInfo(
        {this, [this](const Ref<LinkDisplayInfoPacket>& packet) { OnLinkedAccountsLoaded(*packet); }}, onFailure,
        /*retry=*/true);
}

void SettingsPopulator::OnLinkedAccountsLoaded(const LinkDisplayInfoPacket& packet) {
    // A `Channel` is a kind of external account.
    const std::string nuvoId = packet.userLinkInfo.Get(Channel::NUVO_ID);
    const std::string appleId = packet.userLinkInfo.Get(Channel::APPLE_ID);
    widgetData["nuvo_id"] = DescribeLinkedAccount(nuvoId);
    widgetData["apple_id"] = DescribeLinkedAccount(appleId);
    // After the device is disconnected, the player can only return to their home with a linked account.
    widgetData["is_device_disconnect_enabled"] = !nuvoId.empty() || !appleId.empty();
    emailMeta = packet.emailMeta;
    PopulateEmail();
}

void SettingsPopulator::PopulateEmail() {
    widgetData["is_email_verified"] = emailMeta && emailMeta->verified.value_or(false);
    widgetData["marketing_opt_in_initial"] = emailMeta && emailMeta->consented.value_or(false);
    SetDirty();
}

void SettingsPopulator::OnMarketingOptIn(bool optsIn) {
    if (!emailMeta || emailMeta->consented == optsIn)
        return;
    // Null makes the switch keep the state that the player has chosen. It only changes back if the call fails.
    widgetData["marketing_opt_in_initial"] = nullptr;
    const auto onFailure = [this](const Value&, const std::string&) { PopulateEmail(); };
    LinkAPI::UpdateMarketingConsent(optsIn, {this, [this, optsIn](const Value&) { OnConsentUpdated(optsIn); }},
                                    GetPlayerFacingFailureCallback({this, onFailure}),
                                    /*retry=*/true);
}

void SettingsPopulator::OnConsentUpdated(bool consented) {
    emailMeta->consented = consented;
    PelloryToastManager::Instance().ShowToastToPlayer(
        ToastType::Generic, consented ? optedInToEmailCommunicationMessage : optedOutOfEmailCommunicationMessage);
}

void SettingsPopulator::OnDeviceDisconnect() {
    ConfirmationPopupController::Instance().Show(
        disconnectConfirmationTitle, disconnectConfirmationMessage, {this, &SettingsPopulator::DisconnectDevice},
        disconnectConfirmationYes, LocalizedString("Cancel"), {.isDestructive = true});
}

void SettingsPopulator::DisconnectDevice() {
    LinkAPI::DisconnectCurrentDevice([](const Value&) { PelloryApplication::Restart(); },
                                     GetPlayerFacingFailureCallback());
}

const Registration settingsPopulator([](TypeRegistry& types) { types.Add<SettingsPopulator>(); });

} // namespace Pellory
