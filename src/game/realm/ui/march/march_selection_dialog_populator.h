#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/realm/model/calls/world_api.h"
#include "game/realm/records/realm_coordinate.h"
#include "game/realm/records/world_pve.h"
#include "game/realm/ui/march/pve_difficulty.h"
#include "game/realm/ui/overlay_icon_config.h"
#include "ui/utility/looper.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct March;
struct Site;
struct UserHero;

/// Sends a hero out, or one who is out already to another place. It shows where to, lets the player choose whom, and
/// says what that costs and how it may go.
class MarchSelectionDialogPopulator final : public ViewWidgetPopulator {
public:
    enum class HeroHealthState { Healthy, TooStressed, MaxStressed };

    /// Orders hero types by who can go and how near they are, and then by influence.
    struct MarchSelectionHeroTypeComparer {
        RealmCoordinate targetCoordinate;

        int Compare(int heroTypeA, int heroTypeB) const;
    };

    /// The march is one to join, as a rally, or to attack where it waits. Without a conflict type the target is an
    /// adversary.
    static ValueList BuildArgs(const Ref<Site>& targetSite, std::optional<ConflictType> conflictType, Intent intent,
                               const Ref<March>& targetMarch = nullptr);

    static void Describe(Fields<MarchSelectionDialogPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void AddCallbacks() override;
    void DesignerInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    // The target.

    RealmCoordinate GetTargetCoordinate() const;
    RealmKey GetTargetKey() const;
    int TargetZ() const;
    void OnSiteUpdate(const Ref<Site>& oldSite, const Ref<Site>& newSite);
    void OnTargetMarchUpdate(const Ref<March>& oldMarch, const Ref<March>& newMarch);
    /// It is not there any more.
    void GiveUpTarget();
    void OnTargetUpdate();
    void PopulateTargetSite();
    void PopulateTargetMarch();
    void PopulateResourceNode();
    void PopulatePve();
    void PopulateUserCity();
    void PopulateRewardDump();
    void PopulateAvatar();
    void ShowTargetImage(const Value& address);
    void ShowSubname(const std::string& subname);
    void ShowLevel(int level);

    // The heroes.

    void ObserveHeroes();
    void OnUserHeroUpdate();
    /// Null while nobody lives with the player.
    Ref<UserHero> GetSelectedHero() const;
    void UpdateWithHero();
    void PopulateHeroCard(const UserHero& hero);
    void PopulateLocation(const UserHero& hero);
    void PopulateMarchTime(const UserHero& hero);
    /// Returns whether one who is out can go on from where they are.
    bool PopulateWhereabouts(const UserHero& hero);
    void SetHeroHealthState(const UserHero& hero);
    void SetHeroHealthStateBasedOnDamage(const UserHero& hero, const WorldPveHero& pveHero);
    void PopulateDifficulty(const UserHero& hero);
    PveDifficulty GetSoloPveDifficultyRating(const UserHero& hero, const WorldPveHero& foe) const;
    void PopulateCollectTime(const UserHero& hero);
    void UpdateAbilities(const UserHero& hero);
    void UpdateLateness(const UserHero& hero);
    /// Before the rally leaves, once the hero has come to it. Negative when it cannot be reached.
    double SecondsToSpare(const UserHero& hero) const;
    Routine CheckMarchTime(double seconds);
    Ref<WorldPveHero> FirstPveHero() const;
    ValueDictionary GetEncounterContext(const UserHero& hero, const WorldPveHero& targetHero) const;
    void OpenHeroSelection();
    void SelectHero(const Ref<UserHero>& hero);
    void MoveNextHero();
    void MovePrevHero();
    void OnPowerBreakdownClicked(const ValueList& args);
    void OnAbilityDetail(const ValueList& args);

    // The way there.

    struct SendButton {
        std::string text;
        Ref<Cost> cost = {};
    };

    void PopulateSendMarchButton();
    std::optional<SendButton> SendButtonFor(const Ref<UserHero>& hero) const;
    Ref<Cost> GetEnergyCost(const Ref<UserHero>& hero) const;
    bool CanSendOrMoveMarch(const Ref<UserHero>& hero) const;
    void OnCostButtonClicked();
    void CheckHealthAndSendMarch(std::optional<uint64_t> rallyDuration);
    void OfferRest(const UserHero& hero) const;
    void SendMarch(std::optional<uint64_t> rallyDuration);
    bool IsValidToSend(const Ref<UserHero>& hero) const;
    MarchOrder OrderForTarget() const;
    void MoveMarch(const March& march);
    void CreateMarch(const UserHero& hero, std::optional<uint64_t> rallyDuration);
    void OnSendMarchSuccess(const Ref<UserMarchPacket>& packet);
    void OnSendMarchFailure(const Value& data, const std::string& message);

    ViewLayerPair roomySelectPair;
    ViewLayerPair powerBreakdownPair;
    ViewLayerPair rallyDurationSetupViewLayerPair;
    ViewLayerPair razezeHealViewLayerPair;
    ViewLayerPair insufficientMarchSlotViewLayerPair;
    ViewLayerPair abilityDetailView;
    Ref<OverlayIconConfig> iconConfig;
    int maxDifficultyNumber = 5;
    LocalizedString lateForRallyErrorMessage = "You won't make it to the rally in time!";

    Ref<Site> targetSite;
    ConflictType conflictType = ConflictType::ADVERSARIAL;
    Intent intent{};
    Ref<March> targetMarch;
    /// Unknown until the map has said.
    std::optional<int> interiorId;

    std::optional<Looper<Ref<UserHero>>> heroLooper;
    MarchSelectionHeroTypeComparer heroComparer{};
    HeroHealthState heroHealthState = HeroHealthState::Healthy;
    /// The selected hero is out, so that their march is the one to move.
    bool movingExistingMarch = false;
    std::optional<RealmCoordinate> currentSelectedHeroLocation;
    bool isJoiningOffensiveRally = false;
    bool isMarchLate = false;
    /// Waits until the selected hero would come too late.
    Ref<RunningRoutine> checkMarchTimeCoroutine;
    Ref<Cost> marchCost;
    /// While it is under way the heroes stay as they are, and nothing else is sent.
    bool isSending = false;
    ObservationSet heroObservations;
};

} // namespace Pellory
