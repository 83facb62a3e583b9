#pragma once

#include "runtime/namespaces.h"
#include "tests/engine/input_driver.h"

#include <source_location>

namespace Pellory {

/// The whole of a shown text, without its markup, or the name of a node that shows something. It knows which line of a
/// test looks for it, for when that fails.
struct Label {
    template <std::convertible_to<std::string_view> T>
    Label(const T& text, const std::source_location& caller = std::source_location::current())
        : text(text), caller(caller) {}

    std::string_view text;
    std::source_location caller;
};

/// Plays the game as a person would: it sees only what is drawn, and acts only through the event system.
///
/// What cannot be done throws, naming the texts on the screen. Every action waits for transitions to end.
class JourneyDriver {
public:
    /// `runSeconds` runs frames while it moves every clock of the test.
    explicit JourneyDriver(std::function<void(double)> runSeconds);

    /// Also those that lie beneath a popup.
    static std::vector<std::string> ShownTexts();
    static bool Sees(std::string_view label);
    /// Of several, the first that can be tapped, or else the first.
    static SceneNode& Find(const Label& label);
    /// False when it is missing, covered or disabled.
    static bool CanTap(std::string_view label);
    /// For a grid whose cells share labels: `cell` is one that only the wanted cell shows.
    static bool SeesInCell(std::string_view cell, std::string_view label);
    static bool SeesView(std::string_view address);

    void Tap(const Label& label);
    void TapInCell(std::string_view cell, const Label& label);
    /// Taps where it is shown, whatever lies in front.
    void TapAt(const Label& label);
    /// Whether a hand points at something, and a tap there.
    static bool IsGuided() { return Sees("Navigation Pointer"); }
    void TapPointedAt();
    /// Taps the field and replaces its text.
    void Type(const Label& field, std::string text);
    void PressEnter();
    void PressBack();

    /// Drags the list that has that name or shows that text. A positive distance, in pixels, leads to its end.
    void Scroll(const Label& list, float distance);
    /// Scrolls towards the end until `label` is inside the list.
    void ScrollTo(const Label& list, const Label& label);

    void WaitForView(const Label& address);
    void WaitFor(const Label& label);
    void Advance(double seconds) { runSeconds(seconds); }
    /// Lets loads and transitions end.
    void Settle();

    /// As `<name>.png` in the folder `screenshots` beside the test program.
    void SaveScreenshot(const std::string& name);

    InputDriver input;

private:
    void WaitUntil(const std::function<bool()>& isDone, const Label& wanted);

    std::function<void(double)> runSeconds;
};

} // namespace Pellory
