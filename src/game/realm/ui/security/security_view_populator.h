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

/// Why a shield cannot be raised.
NAMED_ENUM(NotShieldableState, NOT_ENOUGH_COUNTER_UNITS, SHIELD_PREVENTION_STATUS);

/// How safe the player's city is: its shield and those that can be raised, and who defends it.
class SecurityViewPopulator final : public TabMetricsViewPopulator {
public:
    /// The action replaces the view's own closing once a shield is up.
    static ValueList BuildArgs(const Callback<>& dismissAction) { return {dismissAction}; }

    static void Describe(Fields<SecurityViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    using ShieldStateHandler = ActionableButtonStateHandler<NotShieldableState>;

    static std::vector<Ref<March>> GetReinforcements();

    void OnCityUpdate();
    void OnReinforcementsUpdate();
    void OnHeroesReceived(const Ref<OtherUsersHeroesInfo>& answer);
    /// Null until the server has told.
    Ref<UserHeroShallow> HeroOf(const March& march) const;

    void RefillDefenders();
    static ValueDictionary DefendingHeroCell(const UserHero& hero);
    ValueDictionary ReinforcementCell(const Ref<March>& march) const;
    void RefillShields();
    ValueDictionary ShieldCell(const CounterUnit& shield) const;

    void OnReinforcerInfo(const Ref<March>& march);
    void OnShowDefendingRooms();
    void OnShieldUse(int itemId, const ShieldStateHandler& state);
    void OnGetShields(const ValueList& args);

    ViewLayerPair reinforcerInfoViewLayerPair;
    LocalizedString defenderTabTitle;
    std::string defenderTabPrefab;
    std::string defenderTabPagePrefab;
    LocalizedString shieldTabTitle;
    std::string shieldTabPrefab;
    std::string shieldTabPagePrefab;
    std::vector<ShieldStateHandler::StateError> notShieldableStateErrors;

    Callback<> dismissAction;
    Dictionary<int, std::vector<Ref<UserHeroShallow>>> otherUsersHeroesShallowStats;
    ObservationSet timerObservations;
    Ref<TabWidgetDataHelper> defenderTabHelper;
    Ref<TabWidgetDataHelper> shieldTabHelper;
};

} // namespace Pellory
