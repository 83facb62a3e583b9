#pragma once

#include "foundation/localization/localized_string.h"
#include "foundation/ui/actionable_button_state_handler.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "runtime/enum_names.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

class TabWidgetDataHelper;
struct CounterUnit;
struct March;
struct OtherUsersHeroesInfo;
struct UserHero;
struct UserHeroShallow;

/// The reasons why the player can't raise a shield.
NAMED_ENUM(NotShieldableState, NOT_ENOUGH_COUNTER_UNITS, SHIELD_PREVENTION_STATUS);

/// Shows how the player's home is protected: its current shield, the shields that the player can raise, and the
/// defenders.
class SecurityViewPopulator final : public TabMetricsViewPopulator {
public:
    /// Builds the arguments of the view. When the player has raised a shield, `onShieldRaised` runs. If it isn't set,
    /// the view closes instead.
    static ListRef BuildArgs(const Callback<>& onShieldRaised) { return {onShieldRaised}; }

    static void Describe(Fields<SecurityViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    using ShieldStateHandler = ActionableButtonStateHandler<NotShieldableState>;

    static std::vector<Ref<March>> GetReinforcements();

    void OnCityUpdate();
    void OnReinforcementsUpdate();
    void OnHeroesReceived(const Ref<OtherUsersHeroesInfo>& answer);
    /// Returns the hero of a march that helps to defend the home. Null until the server has sent the hero.
    Ref<UserHeroShallow> HeroOf(const March& march) const;

    void RefillDefenderList();
    static DictionaryRef DefendingHeroCell(const UserHero& hero);
    DictionaryRef ReinforcementCell(const Ref<March>& march) const;
    void RefillShieldList();
    DictionaryRef ShieldCell(const CounterUnit& shield) const;

    void OnReinforcerInfo(const Ref<March>& march);
    void OnShowDefendingRooms();
    void OnShieldUse(int itemId, const ShieldStateHandler& state);
    void OnGetShields(const ListRef& args);

    ViewLayerPair reinforcerInfoViewLayerPair;
    LocalizedString defenderTabTitle;
    std::string defenderTabPrefab;
    std::string defenderTabPagePrefab;
    LocalizedString shieldTabTitle;
    std::string shieldTabPrefab;
    std::string shieldTabPagePrefab;
    std::vector<ShieldStateHandler::StateError> notShieldableStateErrors;

    Callback<> onShieldRaised;
    Dictionary<int, std::vector<Ref<UserHeroShallow>>> otherUsersHeroesShallowStats;
    ObservationSet timerObservations;
    Ref<TabWidgetDataHelper> defenderTabHelper;
    Ref<TabWidgetDataHelper> shieldTabHelper;
};

} // namespace Pellory
