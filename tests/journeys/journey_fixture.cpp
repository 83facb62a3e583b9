/*
 * Places the toasts before the game's own set-up and the interface after it, and fetches a view's
 * controller once its transition is over, so that a test can use it at once.
 */
#include "tests/journeys/journey_fixture.h"

#include "engine/assets/assets.h"

namespace Pellory {

void JourneyTest::SetUp() {
    Assets::Instantiate("Core/Toasts");
    GameTest::SetUp();
    Assets::Instantiate("Common/Interface");
}

Handle<ViewController> JourneyTest::Present(const ViewLayerPair& view, const ValueList& args) {
    const ViewHash hash = ViewManager::Instance().PresentView(view, args);
    player.WaitForView(view.viewAddress);
    Handle<ViewController> controller;
    ViewManager::Instance().PerformAction(hash, [&](Handle<ViewController> found) { controller = found; });
    return controller;
}

} // namespace Pellory
