/*
 * Lets a test present a view and get its controller in one call: the manager is instantiated on
 * demand, and the controller is looked up once the loading frames have run.
 */
#include "tests/ui/view_fixture.h"

#include "engine/assets/assets.h"
#include "engine/data/type_registry.h"
#include "ui/ui_registration.h"

namespace Nuvo {

ViewTest::ViewTest() {
    RegisterUiTypes(TypeRegistry::Instance());
}

ViewManager& ViewTest::Views() {
    if (!ViewManager::TryInstance())
        Assets::Instantiate("Framework/ViewManager");
    return ViewManager::Instance();
}

Handle<ViewController> ViewTest::Show(const std::string& address, const std::string& layer, const ListRef& args) {
    const ViewHash hash = Views().PresentView(address, layer, args);
    FinishLoading();
    return ControllerOf(hash);
}

Handle<ViewController> ViewTest::ControllerOf(ViewHash hash) {
    Handle<ViewController> found;
    // The lambda writes to a local variable, so it must run before `PerformAction` returns.
    if (!Views().GetLoadingViewHandle(hash))
        Views().PerformAction(hash, [&](Handle<ViewController> controller) { found = controller; });
    return found;
}

} // namespace Nuvo
