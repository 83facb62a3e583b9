#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/realm/ui/march/march_sending.h"
#include "game/realm/ui/overlay_icon_config.h"
#include "ui/utility/looper.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct March;
struct Site;
struct UserHero;

/// Lets the player choose a hero and send them to a target. A hero who is already out is moved there. The dialog shows
/// the target, the costs and the chances.
class MarchSelectionDialogPopulator final : public ViewWidgetPopulator {
public:
    /// Compares hero types. Heroes who wait on the target's tile come first, then those who wait elsewhere in the city,
    /// then those who are ready at home, and then all others. Within each group, heroes with more influence come first.
    struct MarchSelectionHeroTypeComparer {
        RealmCoordinate targetCoordinate;

        int Compare(int heroTypeA, int heroTypeB) const;
    };

    /// Builds the arguments of the dialog. `targetMarch` is a rally to join, or a march to attack. If `conflictType` is
    /// null, the target counts as an adversary.
    static ListRef BuildArgs(const Ref<Site>& targetSite, std::optional<ConflictType> conflictType, Intent intent,
                             const Ref<March>& targetMarch = nullptr);

    static void Describe(Fields<MarchSelectionDialogPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void AddCallbacks() override;
    void DesignerInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void OnSiteUpdate(const Ref<Site>& oldSite, const Ref<Site>& newSite);
    void OnTargetMarchUpdate(const Ref<March>& oldMarch, const Ref<March>& newMarch);
    /// Closes the dialog, because the target doesn't exist any more or can't be chosen now.
    void GiveUpTarget();
    void OnTargetUpdate();

    void OnUserHeroUpdate();
    /// Returns the hero whom the dialog shows, or null if none of the player's heroes has a room.
    Ref<UserHero> GetSelectedHero() const;
    void PopulateForSelectedHero();
    void PopulateLocation(const UserHero& hero);
    void UpdateIsLateForRally(const Ref<UserHero>& hero);
    Routine CheckMarchTime(double secondsToSpare);
    void OpenHeroSelection();
    void SelectHero(const Ref<UserHero>& hero);
    void MoveNextHero();
    void MovePrevHero();
    void OnPowerBreakdownClicked(const ListRef& args);
    void OnAbilityDetail(const ListRef& args);

    void PopulateSendMarchButton();
    void OnSent();

    ViewLayerPair heroSelectionView;
    ViewLayerPair powerBreakdownPair;
    ViewLayerPair abilityDetailView;
    Ref<OverlayIconConfig> iconConfig;
    int maxDifficultyNumber = 5;
    MarchSending::Settings sendingSettings;

    Ref<MarchTarget> target;
    std::optional<Looper<Ref<UserHero>>> selectableHeroes;
    /// Waits until the selected hero can't reach the rally in time any more, and then updates the dialog.
    Ref<RunningRoutine> checkMarchTimeCoroutine;
    Ref<MarchSending> sending;
};

} // namespace Pellory
