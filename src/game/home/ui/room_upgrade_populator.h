#pragma once

#include "foundation/localization/localized_string.h"
#include "foundation/ui/actionable_button_state_handler.h"
#include "game/common/ui/view_widget_populator.h"

namespace Nuvo {
struct PrerequisiteSet;
}

namespace Pellory {

class AbstractTimerTracker;
struct BuildingStats;
struct UserLandState;

/// Why a room cannot be upgraded. The first that holds is the one reported.
NAMED_ENUM(NotUpgradableState, MAX_LEVEL, NO_MORE_CONSTRUCTION_SLOT, PREREQUISITES_NOT_MET, NOT_ENOUGH_COUNTER_UNITS, NOT_ENOUGH_RESOURCES);

/// A room's next level: what it brings, needs and costs, and its construction. Its argument is the land's id.
///
/// It can turn to the room that keeps the builder busy; closing it then turns back.
class RoomUpgradePopulator final : public ViewWidgetPopulator {
public:
    using NotUpgradableStateError = NotActionableStateError<NotUpgradableState>;

    RoomUpgradePopulator();
    ~RoomUpgradePopulator() override;

    void DismissView() override;

    static void Describe(Fields<RoomUpgradePopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    void OnWillTransition(TransitionType transition);

    void Populate();
    ValueList BuildDetail() const;
    void PopulateUpgradeButton(bool upgrading);

    int Level() const;
    std::string BuildingName() const;
    const LocalizedString& ActionText() const { return Level() > 0 ? upgradeText : renovateText; }
    Ref<PrerequisiteSet> Prerequisites() const;

    void OnUpgrade();
    void Explain(const NotUpgradableStateError& error) const;
    void OfferBuilder() const;
    void OnSpeedup(const Ref<AbstractTimerTracker>& tracker);

    std::vector<NotUpgradableStateError> notUpgradableStateErrors;
    Handle<SceneNode> rewardBurstingPosition;
    LocalizedString upgradeText = "Upgrade";
    LocalizedString renovateText = "Renovate";
    LocalizedString outOfSecondBuilderTitle = "No Available Builder";
    LocalizedString outOfOneBuilderMessage =
        "You're currently upgrading a room. Use Gems or Speedups to free up your builder.";
    LocalizedString outOfSecondBuilderMessage =
        "You’re currently upgrading your maximum number of rooms! Use Gems or Speedups to finish one first.";
    LocalizedString outOfSecondBuilderCancelText = "Later";
    LocalizedString outOfSecondBuilderConfirmText = "Go there";

    int landId = 0;
    /// The lands that it has shown, ending with the present one.
    std::vector<int> previousLandIds;
    /// The level of the first of them, when it was first shown.
    std::optional<int> startRoomLevel;
    Ref<UserLandState> userLandState;
    std::function<void()> releaseRoom;
    /// Null at the highest level.
    Ref<BuildingStats> nextLevelBuildingStats;
    ActionableButtonStateHandler<NotUpgradableState> upgradeActionableButtonStateHandler;
};

} // namespace Pellory
