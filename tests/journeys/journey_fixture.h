#pragma once

#include "engine/assets/assets.h"
#include "tests/game/harness/game_fixture.h"
#include "tests/journeys/journey_driver.h"
#include "ui/views/view_manager.h"

namespace Pellory {

/// Adds the view manager, the popups and a `player` to `GameTest` or to the fixture of a feature.
template <class Fixture>
class WithInterface : public Fixture {
protected:
    void SetUp() override {
        Assets::Instantiate("Core/Toasts");
        Fixture::SetUp();
        Assets::Instantiate("Common/Interface");
    }

    /// Opens a view, and waits until its transition has ended.
    Handle<ViewController> Present(const ViewLayerPair& view, const ListRef& args = {}) {
        const ViewHash hash = ViewManager::Instance().PresentView(view, args);
        player.WaitForView(view.viewAddress);
        Handle<ViewController> controller;
        ViewManager::Instance().PerformAction(hash, [&](Handle<ViewController> found) { controller = found; });
        return controller;
    }

    /// Closes the views that belong to the navigation history, such as dialogs and popups. HUDs and toasts stay.
    void CloseAllViews() {
        ViewManager::Instance().DismissAllNavigableViews();
        player.Settle();
    }

    JourneyDriver player{[this](double seconds) { this->RunSeconds(seconds); }};
};

/// Base of the tests in which a `player` uses views, while the test answers the client's calls:
///
///     Present(PelloryViewConstants::Instance().viewNameChangePopup);
///     player.Type("Name", "Willow");
///     player.Tap("Rename");
///     TakeCall("game/user/consume_rename_token/").Refuse("That name is taken");
///     player.WaitFor("That name is taken");
class JourneyTest : public WithInterface<GameTest> {};

} // namespace Pellory
