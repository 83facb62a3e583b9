#pragma once

#include "runtime/namespaces.h"
#include "tests/engine/input_driver.h"

namespace Pellory {

/// Plays the game as a person would: it sees only what is drawn, and acts only through the event system.
///
/// A `label` is the whole of a shown text, without its markup, or the name of a node that shows something.
/// What cannot be done throws, naming the texts on the screen. Every action waits for transitions to end.
class JourneyDriver {
public:
    /// `runSeconds` runs frames while it moves every clock of the test.
    explicit JourneyDriver(std::function<void(double)> runSeconds);

    /// Also those that lie beneath a popup.
    static std::vector<std::string> ShownTexts();
    static bool Sees(std::string_view label);
    /// Of several, the first that can be tapped, or else the first.
    static SceneNode& Find(std::string_view label);
    /// False when it is missing, covered or disabled.
    static bool CanTap(std::string_view label);
    /// For a grid whose cells share labels: `cell` is one that only the wanted cell shows.
    static bool SeesInCell(std::string_view cell, std::string_view label);
    static bool SeesView(std::string_view address);

    void Tap(std::string_view label);
    void TapInCell(std::string_view cell, std::string_view label);
    /// Taps where it is shown, whatever lies in front.
    void TapAt(std::string_view label);
    /// Whether a hand points at something, and a tap there.
    static bool IsGuided() { return Sees("Navigation Pointer"); }
    void TapPointedAt();
    /// Taps the field and replaces its text.
    void Type(std::string_view field, std::string text);
    void PressEnter();
    void PressBack();

    /// Drags the list that has that name or shows that text. A positive distance, in pixels, leads to its end.
    void Scroll(std::string_view list, float distance);
    /// Scrolls towards the end until `label` is inside the list.
    void ScrollTo(std::string_view list, std::string_view label);

    void WaitForView(std::string_view address);
    void WaitFor(std::string_view label);
    void Advance(double seconds) { runSeconds(seconds); }
    /// Lets loads and transitions end.
    void Settle();

    /// As `<name>.png` in the folder `screenshots` beside the test program.
    void SaveScreenshot(const std::string& name);

    InputDriver input;

private:
    void WaitUntil(const std::function<bool()>& isDone, std::string_view wanted);

    std::function<void(double)> runSeconds;
};

} // namespace Pellory
