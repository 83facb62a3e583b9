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

/// Sends a hero out, or one who is out already to another place. It shows where to, lets the player choose whom, and
/// says what that costs and how it may go.
class MarchSelectionDialogPopulator final : public ViewWidgetPopulator {
public:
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
    void OnSiteUpdate(const Ref<Site>& oldSite, const Ref<Site>& newSite);
    void OnTargetMarchUpdate(const Ref<March>& oldMarch, const Ref<March>& newMarch);
    /// It is not there any more.
    void GiveUpTarget();
    void OnTargetUpdate();

    void OnUserHeroUpdate();
    /// Null while nobody lives with the player.
    Ref<UserHero> GetSelectedHero() const;
    void UpdateWithHero();
    void PopulateLocation(const UserHero& hero);
    void UpdateLateness(const Ref<UserHero>& hero);
    Routine CheckMarchTime(double seconds);
    void OpenHeroSelection();
    void SelectHero(const Ref<UserHero>& hero);
    void MoveNextHero();
    void MovePrevHero();
    void OnPowerBreakdownClicked(const ValueList& args);
    void OnAbilityDetail(const ValueList& args);

    void PopulateSendMarchButton();
    void OnSent();

    ViewLayerPair roomySelectPair;
    ViewLayerPair powerBreakdownPair;
    ViewLayerPair abilityDetailView;
    Ref<OverlayIconConfig> iconConfig;
    int maxDifficultyNumber = 5;
    MarchSending::Settings sendingSettings;

    Ref<MarchTarget> target;
    std::optional<Looper<Ref<UserHero>>> heroLooper;
    /// Waits until the selected hero would come too late.
    Ref<RunningRoutine> checkMarchTimeCoroutine;
    Ref<MarchSending> sending;
};

} // namespace Pellory
