/*
 * Declares the populator behind a settings view that covers volumes, account links, email consent,
 * blocked users and the disconnecting of this device. The protected overrides hook into
 * `ViewWidgetPopulator`, while the private methods fill parts of the view or respond to events,
 * such as a moved slider. Account data comes in separately through `OnLinksLoaded`, so code that
 * fills the view can't count on having it from the start.
 */
#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

// Forward declarations are enough here, since the header only uses these types through `Ref` or by
// reference. Code that reads their members has to include the definitions.
struct DiscordSetting;
struct EmailMeta;
struct LinkDisplayInfoPacket;

/// The settings of this device and of the account.
class SettingsPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<SettingsPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void AddCallbacks() override;
    void DesignerInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    void PopulateBuild();

    void OnBlockedUsersUpdate();
    void PopulateVolumes();
    void OnMasterSliderChanged(float value);
    void OnMusicSliderChanged(float value);

    void LoadLinks();
    void OnLinksLoaded(const LinkDisplayInfoPacket& packet);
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
    // Adjacent literals are joined with nothing between them, so a piece that ends in mid-sentence
    // needs its own trailing space, and only `\n` starts a new line.
    LocalizedString disconnectConfirmationMessage =
        "Do you want to disconnect this device?\n\n'Confirm' will unlink your account for a fresh game on this device, "
        "but don't worry, your existing game data stays safe with your login.\n\n'Cancel' to continue with your "
        "current "
        "account.\n\n";
    LocalizedString disconnectConfirmationYes = "Confirm";

    /// Null until the server has told it.
    Ref<EmailMeta> emailMeta;
};

} // namespace Pellory
