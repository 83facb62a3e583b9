/*
 * Declares the menu for a home that belongs to a player, on top of the general site menu. The base
 * owns the site and decides when to refresh, and the overrides supply what is particular to a
 * player's home. The private methods fall into three groups: those that watch or load the owner,
 * those that write entries, and those that answer clicks.
 */
#pragma once

#include "foundation/localization/localized_string.h"
#include "game/realm/ui/cities/site_selection_overlay_populator.h"
#include "game/realm/ui/march/march_display_setting.h"
#include "ui/views/view_hash.h"

namespace Pellory {

// Forward declarations are enough here, because both types appear only inside `Ref`.
struct OtherUser;
struct OtherUserPacket;

/// The menu of a player's city: what to do about it, and about whoever lives there.
class PlayerSiteSelectionOverlayPopulator final : public SiteSelectionOverlayPopulator {
public:
    static void Describe(Fields<PlayerSiteSelectionOverlayPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void AddCallbacks() override;
    void StartRuntimePopulating() override;

    // These four are pure virtual in the base, so the class couldn't be created if one were
    // missing.
    void OnCheckoutClicked() override;
    void UpdateTargetName() override;
    void OnCauseDramaClicked() override;
    void OnGroupDramaClicked() override;

private:
    void ObserveOwner();
    void LoadOwner();
    void OnBlockedUserUpdate();
    void OnRelationshipUpdate();
    void OnOtherUserUpdate(const Ref<OtherUserPacket>& packet);
    void UpdateGroupInfo();
    void UpdateLeaderboardInfo();
    void UpdateDramaInfo();

    bool MeetsMinLevelForSoloPvp() const;
    bool MeetsMinLevelForRallyPvp() const;
    bool IsTargetUserBlocked() const;

    void OnJoinDefenseClicked();
    /// Asks first when that would break the player's shield.
    void SendMarch(Intent intent, MarchDisplaySetting::ShieldBreakType shieldBreak);
    void OnMySecurityClicked();
    void OnViewProfile();
    void OnMessageClicked();
    void OnManage();
    void OnViewGroup();
    void OnViewHome();

    ViewLayerPair userCityPreviewLayerPair;
    ViewLayerPair privateChatViewLayerPair;
    ViewLayerPair groupViewLayerPair;
    ViewLayerPair profileMiniViewPair;
    ViewLayerPair securityViewPair;
    Ref<MarchDisplaySetting> marchSettings;
    ViewLayerPair manageMenuChildView;
    // `{0}` is the place of the level, so a translation can move the number within the sentence.
    LocalizedString minTargetLevelNotMetMessageFormat = "Your target needs to have at least Living Room Lv {0}";

    /// Null until the server has told.
    Ref<OtherUser> otherUser;
    std::optional<ViewHash> manageChildViewHash;
};

} // namespace Pellory
