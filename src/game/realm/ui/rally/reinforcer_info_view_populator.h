#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct March;
struct UserHeroShallow;

/// Shows one march that takes part in a rally or defends a home, with its owner and the strength of its hero. If it
/// defends the player's home, the player can send it back. The view closes when the march leaves.
class ReinforcerInfoViewPopulator final : public ViewWidgetPopulator {
public:
    /// Builds the arguments of the view. `hero` is the hero's record from the server. If it is null, the view shows the
    /// values that the march contains.
    static ListRef BuildArgs(const Ref<March>& march, const Ref<UserHeroShallow>& hero);

    static void Describe(Fields<ReinforcerInfoViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void OnMarchUpdate();
    void PopulateMarch();
    void PopulateHero();
    void OnSendBack();

    ViewLayerPair abilityDetailViewAddress;

    Ref<March> reinforcingMarch;
    Ref<UserHeroShallow> reinforcersHero;
};

} // namespace Pellory
