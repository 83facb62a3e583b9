#pragma once

#include "foundation/localization/localized_string.h"
#include "foundation/ui/actionable_button_state_handler.h"
#include "game/common/ui/view_widget_populator.h"

namespace Engine {
class InterfaceParticles;
}

namespace Nuvo {
struct PrerequisiteSet;
}

namespace Pellory {

class AbstractTimerTracker;
struct BuildingStats;
struct UserLandState;

/// The reasons why a room can't be upgraded. If there are several, the player only sees the first one in this order.
NAMED_ENUM(NotUpgradableState, MAX_LEVEL, NO_MORE_CONSTRUCTION_SLOT, PREREQUISITES_NOT_MET, NOT_ENOUGH_COUNTER_UNITS, NOT_ENOUGH_RESOURCES);

/// Shows what the next level of a room grants, requires and costs, and the timer of its construction. The argument is
/// the land id.
///
/// If all construction slots are in use, the view can switch to the room whose upgrade ends first. Closing the view
/// then switches back.
class RoomUpgradePopulator final : public ViewWidgetPopulator {
public:
    using NotUpgradableStateError = NotActionableStateError<NotUpgradableState>;

    RoomUpgradePopulator();
    ~RoomUpgradePopulator() override;

    void DismissView() override;

    static void Describe(Fields<RoomUpgradePopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void OnWillTransition(TransitionType transition);

    void Populate();
    ListRef CreateDetailCells() const;
    void PopulateUpgradeButton(bool upgrading);

    int Level() const;
    std::string BuildingName() const;
    const LocalizedString& UpgradeOrRenovateText() const { return Level() > 0 ? upgradeText : renovateText; }
    Ref<PrerequisiteSet> Prerequisites() const;

    void OnUpgrade();
    void HandleUpgradeError(const NotUpgradableStateError& error) const;
    void OfferConstructionSlot() const;
    void OnSpeedup(const Ref<AbstractTimerTracker>& tracker);

    std::vector<NotUpgradableStateError> notUpgradableStateErrors;
    Handle<SceneNode> rewardBurstingPosition;
    /// Plays when the room has reached a new level.
    Handle<InterfaceParticles> celebration;
    LocalizedString upgradeText = "Upgrade";
    LocalizedString renovateText = "Renovate";
    LocalizedString noFreeBuilderTitle = "No Available Builder";
    LocalizedString onlyBuilderBusyMessage =
        "You're currently upgrading a room. Use Gems or Speedups to free up your builder.";
    LocalizedString allBuildersBusyMessage =
        "You’re currently upgrading your maximum number of rooms! Use Gems or Speedups to finish one first.";
    LocalizedString noFreeBuilderCancelText = "Later";
    LocalizedString noFreeBuilderConfirmText = "Go there";

    int landId = 0;
    /// A stack of land ids. The last one is the land that the view shows. Closing the view returns to the land before
    /// it.
    std::vector<int> visitedLandIds;
    /// The level that the room had when the player opened this view for it. The view may show other rooms later, but
    /// this value stays.
    std::optional<int> levelWhenOpened;
    Ref<UserLandState> userLandState;
    std::function<void()> releaseRoom;
    /// The record of the room's next level. Null if the room has reached its highest level.
    Ref<BuildingStats> nextLevelBuildingStats;
    ActionableButtonStateHandler<NotUpgradableState> upgradeButtonState;
};

} // namespace Pellory
