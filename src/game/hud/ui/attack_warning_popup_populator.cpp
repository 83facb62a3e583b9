/*
 * Connects the two buttons of the attack warning with the views they lead to. `AddCallbacks` binds
 * the names of the buttons to their handlers, and both handlers pass their view to
 * `CloseAndPresent`, which replaces the popup with it. The views aren't fixed in the code, because
 * `Describe` exposes them as fields that data can set.
 */
#include "engine/data/type_registry.h"
#include "game/common/ui/view_widget_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Warns the player that an enemy is coming. One button shows who is coming, and another one how to protect the home.
class AttackWarningPopupPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<AttackWarningPopupPopulator>& fields);

protected:
    void AddCallbacks() override;

private:
    void OnIncomingMarch() { CloseAndPresent(incomingMarchViewPair); }
    void OnDefense() { CloseAndPresent(defenseViewPair); }
    void CloseAndPresent(const ViewLayerPair& nextView);

    ViewLayerPair incomingMarchViewPair;
    ViewLayerPair defenseViewPair;
};

} // namespace

void AttackWarningPopupPopulator::AddCallbacks() {
    AddCallback("on_incoming_march", &AttackWarningPopupPopulator::OnIncomingMarch);
    AddCallback("on_defense", &AttackWarningPopupPopulator::OnDefense);
}

void AttackWarningPopupPopulator::CloseAndPresent(const ViewLayerPair& nextView) {
    // Dismissing comes first, so that the next view takes the popup's place.
    DismissView();
    ViewManager::Instance().PresentView(nextView);
}

void AttackWarningPopupPopulator::Describe(Fields<AttackWarningPopupPopulator>& fields) {
    // `Inherit` keeps the fields of the base class available beside these two.
    fields.Inherit<ViewWidgetPopulator>()
        .Add("incomingMarch", &AttackWarningPopupPopulator::incomingMarchViewPair)
        .Add("defense", &AttackWarningPopupPopulator::defenseViewPair);
}

const Registration attackWarningPopupPopulator([](TypeRegistry& types) { types.Add<AttackWarningPopupPopulator>(); });

} // namespace Pellory
