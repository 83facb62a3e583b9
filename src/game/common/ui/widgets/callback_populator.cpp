#include "game/common/ui/widgets/callback_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/pellory_view_constants.h"

namespace Pellory {

ListRef CallbackPopulator::GetViewParams(const Callback<>& action) {
    return ViewLayerPairExtension::ToViewParams(PelloryViewConstants::Instance().viewCallbackOverlay, {action});
}

void CallbackPopulator::RuntimeSetup(const ListRef& args) {
    // Only logs an exception from the action, so that the view is dismissed in any case.
    RunAndLogErrors(this, [&] { args[0].As<Callback<>>()(); });
    DismissView();
}

const Registration callbackPopulator([](TypeRegistry& types) { types.Add<CallbackPopulator>(); });

} // namespace Pellory
