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

/// The reasons why the player can't join a rally or the defence against it.
NAMED_ENUM(NotJoinableState, ALREADY_JOINED, CAPACITY_EXCEEDED, TEMPORARY_NOT_AVAILABLE);

/// Shows one rally. For a rally of the player's crew, the view shows the target and the participants. For an enemy
/// rally, it shows the leader and the defenders. The view closes when the rally has ended.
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

    static ListRef BuildArgs(const Ref<March>& initiatorMarch);

    static void Describe(Fields<RallyDetailViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void UpdateAndObserveRealmObjects();
    void UpdateRealmObjects();
    void UpdateOurSideOfAttack();
    void UpdateOurSideOfDefence();
    void UpdateParticipants();
    /// Whether the summary shows the attackers, and not the defenders. This is the case for the crew's own rallies, and
    /// for enemy rallies against a wonder.
    bool IsOffensive() const;

    // The next functions build the data that the view shows.

    void PopulateView();
    void SetNotJoinableState(NotJoinableState state, bool isRaised);
    bool CanJoinAttack() const;
    bool CanJoinDefence() const;
    DictionaryRef GetTopSectionWidgetData() const;
    /// Returns the summary's cell. Also sets or clears the state `CAPACITY_EXCEEDED`.
    DictionaryRef UpdateSummary();
    DictionaryRef GetParticipantWidgetData(const Ref<March>& march) const;
    uint64_t GetTotalInfluence() const;
    bool IsCancellable() const;

    // The next functions handle the buttons of the view.

    /// Whether the player can join now. If not, a toast shows the reason.
    bool ValidateJoinable() const;
    void OnJoinClicked();
    void JoinRally();
    std::optional<Intent> GetJoinIntentOrShowToast() const;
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

    ActionableButtonStateHandler<NotJoinableState> joinButtonState;
    /// Whether the player or a crewmate leads the rally.
    bool weAreAttacking = false;
    Ref<March> initiatorMarch;
    // This and the next three members are null if the store has no such object.
    Ref<Activity> rallyActivity;
    /// The activity in which the marches that join the rally wait for its departure.
    Ref<Activity> assemblyActivity;
    /// The site where crewmates join the rally or the defence.
    Ref<Site> joinSite;
    /// The march that leads the crew's side.
    Ref<March> ourSideInitiatorMarch;
    std::vector<Ref<March>> marches;
    /// The march whose hero was requested last from the server. Null once the view of this hero has been opened.
    Ref<March> tappedMarch;
    ObservationSet realmObservations;
};

} // namespace Pellory
