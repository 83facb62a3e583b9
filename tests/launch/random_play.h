#pragma once

#include "runtime/random.h"
#include "tests/journeys/recording_browser.h"
#include "tests/launch/room_fixture.h"

namespace Pellory {

/// Returns a random fault for one request in eight, as in a network storm. Returns null for the others.
std::optional<LocalServer::Fault> DrawFault(Random& dice);
/// Expects that a network storm, in which random requests fail, can cause each of these errors. If `hasRestarted` is
/// true, errors that a restart can cause are allowed, too.
void ExpectOnlyExplained(const std::vector<std::string>& errors, bool hasRestarted);

/// Plays at random: taps, drags and presses keys anywhere, often in the middle of a transition.
class RandomPlay : public RoomLaunchTest {
protected:
    explicit RandomPlay(int seed);

    void Act();
    /// Starts or ends a network storm, in which random requests fail.
    void SetStorm(bool begins);

    /// Goes from the home to a place. `place` is the label of a button in the HUD, in the menu or in the city, or
    /// "Building".
    void GoTo(const std::string& place);
    /// Expects that the player can close everything that is open, and can then open the menu.
    void ExpectAWayBack();
    /// Expects that the player can return to the home, and that its camera isn't focused on a room then.
    void ExpectAWayHome();
    void PauseAndResume();

    /// Plays for this time with long frames, which makes these tests faster. Runs at least one frame.
    void PlayInLongFrames(double seconds);

    static bool IsAnywhere();

    Random dice;

private:
    /// Taps the control as soon as nothing covers it. Until then, closes what is in the way.
    void TapOnceFree(const std::string& label);
    /// Returns whether the control can be tapped. If not, closes a view that may cover it, such as one that a quest or
    /// the shop has opened.
    bool CanTapOrMakeWay(const std::string& label);
    /// Taps away what the back key doesn't close: the message that the session has ended, the first screen if no login
    /// is stored, or a conversation.
    void AnswerWhatInsists();
    void Interrupt();
    /// Types random text into the text field that has the focus.
    void Write();
    /// Answers the question "Leave Game?" with "Cancel". If something covers the question, such as a conversation, taps
    /// it away first.
    void StayInGame();
    Vector2 AnyPoint();
    Vector2 AnyControl();

    RecordingBrowser browser;
    bool isStormy = false;
    ScopedRandom gameDice;
};

} // namespace Pellory
