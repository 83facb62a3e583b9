#pragma once

#include "tests/game/harness/game_fixture.h"
#include "tests/journeys/journey_driver.h"
#include "ui/views/view_manager.h"

namespace Pellory {

/// The game with its view manager and popups, and someone to play it.
///
///     Present(PelloryViewConstants::Instance().viewNameChangePopup);
///     player.Type("Name", "Willow");
///     player.Tap("Rename");
///     TakeCall("game/user/consume_rename_token/").Refuse("That name is taken");
///     player.WaitFor("That name is taken");
class JourneyTest : public GameTest {
protected:
    void SetUp() override;

    /// Waits until the view is up and at rest.
    Handle<ViewController> Present(const ViewLayerPair& view, const ValueList& args = {});

    JourneyDriver player{[this](double seconds) { RunSeconds(seconds); }};
};

} // namespace Pellory
