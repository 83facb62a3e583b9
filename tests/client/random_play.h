#pragma once

#include "runtime/random.h"
#include "tests/client/room_fixture.h"
#include "tests/journeys/recording_browser.h"

namespace Pellory {

/// On a bad day for the network, one request in eight.
std::optional<LocalServer::Fault> DrawFault(Random& dice);
/// An error in the log that neither a storm nor a restart explains is one of the game's own.
void ExpectOnlyExplained(const std::vector<std::string>& errors, bool hasRestarted);

/// Somebody who presses anything, often in the middle of a transition.
class RandomPlay : public RoomLaunchTest {
protected:
    explicit RandomPlay(int seed);

    void Act();
    /// Lost calls wait for the clock before they are sent again.
    void SetStorm(bool begins);

    /// A button of the HUD or the menu, or what is beyond the city's. From the home.
    void GoTo(const std::string& place);
    /// The back key closes whatever is open, and the menu then answers a tap.
    void ExpectAWayBack();
    /// Once nothing is open, no camera is held, and the home is a tap away.
    void ExpectAWayHome();
    void PauseAndResume();

    /// At least one. They are what a test like this spends its time on.
    void PlayInLongFrames(double seconds);

    static bool IsAnywhere();

    Random dice;

private:
    /// Something may still cover it, or come up meanwhile.
    void TapOnceFree(const std::string& label);
    /// If it cannot be tapped, closes what a quest or the store may have brought up.
    bool CanTapOrMakeWay(const std::string& label);
    /// What the back key does not close: a session that is over, the first screen without a stored login, and a
    /// conversation, which must be heard to its end, whatever is chosen.
    void AnswerWhatInsists();
    void Interrupt();
    /// Into the field that has the focus.
    void Write();
    /// What was still loading when the question was asked has come up beneath it, or a conversation over it.
    void StayInGame();
    Vector2 AnyPoint();
    Vector2 AnyControl();

    RecordingBrowser browser;
    bool isStormy = false;
    ScopedRandom gameDice;
};

} // namespace Pellory
