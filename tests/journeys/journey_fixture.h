#pragma once

#include "engine/assets/assets.h"
#include "tests/game/harness/game_fixture.h"
#include "tests/journeys/journey_driver.h"
#include "ui/views/view_manager.h"

namespace Pellory {

/// Adds the view manager, the popups and someone to play, to `GameTest` or to a feature's fixture.
template <class Fixture>
class WithInterface : public Fixture {
protected:
    void SetUp() override {
        Assets::Instantiate("Core/Toasts");
        Fixture::SetUp();
        Assets::Instantiate("Common/Interface");
    }

    /// Waits until the view is up and at rest.
    Handle<ViewController> Present(const ViewLayerPair& view, const ValueList& args = {}) {
        const ViewHash hash = ViewManager::Instance().PresentView(view, args);
        player.WaitForView(view.viewAddress);
        Handle<ViewController> controller;
        ViewManager::Instance().PerformAction(hash, [&](Handle<ViewController> found) { controller = found; });
        return controller;
    }

    /// All but the HUDs.
    void CloseAllViews() {
        ViewManager::Instance().DismissAllNavigableViews();
        player.Settle();
    }

    JourneyDriver player{[this](double seconds) { this->RunSeconds(seconds); }};
};

/// The game with its view manager and popups, and someone to play it.
///
///     Present(PelloryViewConstants::Instance().viewNameChangePopup);
///     player.Type("Name", "Willow");
///     player.Tap("Rename");
///     TakeCall("game/user/consume_rename_token/").Refuse("That name is taken");
///     player.WaitFor("That name is taken");
class JourneyTest : public WithInterface<GameTest> {};

} // namespace Pellory
