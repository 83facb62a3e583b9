#pragma once

#include "foundation/localization/localized_string.h"
#include "foundation/ui/actionable_button_state_handler.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/realm/records/march_type.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct Activity;
struct March;
struct MarchDisplaySetting;
struct RealmObject;
struct Site;

/// Why the player cannot join a rally, or its target's defence.
NAMED_ENUM(NotJoinableState, ALREADY_JOINED, CAPACITY_EXCEEDED, TEMPORARY_NOT_AVAILABLE);

/// One rally. Of the player's crew it shows the target and who goes along, and of an enemy who leads it and who
/// defends. It closes when the rally has ended.
class RallyDetailViewPopulator final : public ViewWidgetPopulator {
public:
    using NotJoinableStateError = NotActionableStateError<NotJoinableState>;

    static constexpr const char* HEADER_CELL_IDENTIFIER = "title";
    static constexpr const char* INCOMING_RALLY_INITIATOR_CELL_IDENTIFIER = "incoming_rally";
    static constexpr const char* OUTGOING_PVE_RALLY_TARGET_CELL_IDENTIFIER = "rally_pve";
    static constexpr const char* OUTGOING_PVP_RALLY_TARGET_CELL_IDENTIFIER = "rally_pvp";
    static constexpr const char* SUMMARY_CELL_IDENTIFIER = "summary";
    static constexpr const char* FOOTER_CELL_IDENTIFIER = "footer";
    static constexpr const char* PARTICIPANT_CELL_IDENTIFIER = "participant";

    static ValueList BuildArgs(const Ref<March>& initiatorMarch);

    static void Describe(Fields<RallyDetailViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void UpdateAndObserveRealmObjects();
    void UpdateRealmObjects();
    void UpdateOurSideOfAttack();
    void UpdateOurSideOfDefence();
    void UpdateParticipants();
    /// With the figures of an attack. An enemy rally on a wonder of our side is shown so too.
    bool IsOffensive() const;

    // What it shows.

    void PopulateView();
    void SetNotJoinableState(NotJoinableState state, bool isRaised);
    bool CanJoinAttack() const;
    bool CanJoinDefence() const;
    ValueDictionary GetTopSectionWidgetData() const;
    ValueDictionary GetSummaryWidgetData();
    ValueDictionary GetParticipantWidgetData(const Ref<March>& march) const;
    uint64_t GetTotalInfluence() const;
    bool IsCancellable() const;

    // What its buttons do.

    /// When not, a toast says why.
    bool ValidateJoinable() const;
    void OnJoinClicked();
    void JoinRally();
    std::optional<Intent> GetJoinIntent() const;
    void OnDefendClicked();
    void PresentMarchSelection(Intent intent, const Ref<March>& targetMarch);
    void OnCancelClicked();
    void OnLocateClicked(const Ref<RealmObject>& realmObject);
    void OnRazezeInfo(const Ref<March>& march);

    ViewLayerPair marchSelectViewLayerPair;
    ViewLayerPair reinforcerInfoViewLayerPair;
    Ref<MarchDisplaySetting> marchSettings;
    LocalizedString summaryCellSectionTitle;
    LocalizedString participantsCellSectionTitle;
    LocalizedString offensiveReinforcePveRallyNotUnlockedErrorMessage;
    LocalizedString offensiveReinforcePvpRallyNotUnlockedErrorMessage;
    std::vector<NotJoinableStateError> notJoinableStateErrors;

    ActionableButtonStateHandler<NotJoinableState> joinActionableButtonStateHandler;
    /// Whether the rally is of the player's side.
    bool weAreAttacking = false;
    Ref<March> initiatorMarch;
    // These are null when the rally has none.
    Ref<Activity> rallyActivity;
    /// What joining marches go to.
    Ref<Activity> reinforceActivity;
    /// Whose garrison or defence it is about.
    Ref<Site> reinforceSite;
    /// Leads the player's side.
    Ref<March> ourSideInitiatorMarch;
    std::vector<Ref<March>> marches;
    /// Whose hero is being asked for. Null once they are shown.
    Ref<March> tappedMarch;
    ObservationSet realmObservations;
};

} // namespace Pellory
