#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct March;
struct UserHeroShallow;

/// Somebody who takes part in a rally or reinforces a city: whose they are, and how strong. Who reinforces the player's
/// own city can be sent back. It closes when they leave.
class ReinforcerInfoViewPopulator final : public ViewWidgetPopulator {
public:
    /// Without the hero as the server reported it, the march says what it can of them.
    static ValueList BuildArgs(const Ref<March>& march, const Ref<UserHeroShallow>& hero);

    static void Describe(Fields<ReinforcerInfoViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    void OnMarchUpdate();
    void PopulateMarch();
    void PopulateHero();
    void OnSendBack();

    ViewLayerPair abilityDetailViewAddress;

    Ref<March> reinforcingMarch;
    Ref<UserHeroShallow> userHeroShallow;
};

} // namespace Pellory
