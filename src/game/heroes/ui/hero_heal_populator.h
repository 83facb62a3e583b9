#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "ui/utility/looper.h"

namespace Pellory {

class AbstractTimerTracker;
struct Reward;
struct UserHero;

/// Heals the heroes who live with the player. It shows one at a time, the weakest first, and opens at one of them if it
/// is told to.
class HeroHealPopulator final : public ViewWidgetPopulator {
public:
    /// Negative when `first` comes before `second`.
    static int UserHeroHealthRemainingComparison(const UserHero& first, const UserHero& second);

    static void Describe(Fields<HeroHealPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override { ReadArguments(args, startingHeroType); }
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void CreateLooper();
    /// As the store has them now. Null while nobody lives here.
    Ref<UserHero> CurrentHero() const;

    void Refill();
    void PopulateHero(const UserHero& hero);
    void PopulateHealing(const UserHero& hero);

    void ShowNextRoommate();
    void ShowPreviousRoommate();
    void OnHealClicked();
    void OnSpeedupHealClicked(const Ref<AbstractTimerTracker>& tracker);

    LocalizedString awayMessage = "This roommate is out and about. Wait for them to come home before healing.";

    std::optional<int> startingHeroType;
    /// Keeps its order, and its place, for as long as the view lives.
    std::optional<Looper<Ref<UserHero>>> heroLooper;
    int missingHealth = 0;
    std::vector<Ref<Reward>> healCosts;
};

} // namespace Pellory
