#pragma once

#include "runtime/namespaces.h"
#include "tests/engine/input_driver.h"

#include <source_location>

namespace Pellory {

/// Identifies something on the screen by its complete text without markup, or by the name of its node. `caller` is the
/// line of the test that looks for it. Error messages show this line.
struct Label {
    template <std::convertible_to<std::string_view> T>
    Label(const T& text, const std::source_location& caller = std::source_location::current())
        : text(text), caller(caller) {}

    std::string_view text;
    std::source_location caller;
};

/// Plays the game as a person would: it sees only what is drawn, and acts only through the event system.
///
/// If an action isn't possible, it throws an error that contains the texts on the screen. Every action ends with
/// `Settle`, so the view transitions that it has started are over when it returns.
class JourneyDriver {
public:
    /// `runSeconds` must run frames for the given time, and advance every clock of the test.
    explicit JourneyDriver(std::function<void(double)> runSeconds);

    /// Returns all texts on the screen, even those that a popup covers.
    static std::vector<std::string> ShownTexts();
    static bool Sees(std::string_view label);
    /// Returns a node that matches the label. If there are several, prefers one that can be tapped. Throws an error if
    /// there is none.
    static SceneNode& Find(const Label& label);
    /// Returns false if the control is missing, covered or disabled.
    static bool CanTap(std::string_view label);
    /// Whether a grid cell that shows the text `cell` also shows `label`.
    static bool SeesInCell(std::string_view cell, std::string_view label);
    static bool SeesView(std::string_view address);

    void Tap(const Label& label);
    void TapInCell(std::string_view cell, const Label& label);
    /// Taps the position of the label, even if something covers it.
    void TapAt(const Label& label);
    /// Whether the game's guiding hand points at a control. `TapPointedAt` taps this control.
    static bool IsGuided() { return Sees("Navigation Pointer"); }
    void TapPointedAt();
    /// Taps the field and replaces its text.
    void Type(const Label& field, std::string text);
    void PressEnter();
    void PressBack();

    /// Drags the list that has this name or shows this text. `distance` is in pixels. A positive distance scrolls
    /// towards the end of the list.
    void Scroll(const Label& list, float distance);
    /// Scrolls towards the end of the list until `label` is visible inside it.
    void ScrollTo(const Label& list, const Label& label);

    void WaitForView(const Label& address);
    void WaitFor(const Label& label);
    void Advance(double seconds) { runSeconds(seconds); }
    /// Runs frames for 0.6 seconds, so that views can load and transitions can end. Then logs an error for each key
    /// that a visible widget needs, but that the widget data lacks.
    void Settle();

    /// Saves the screen as `<name>.png` in the folder `screenshots` next to the test program.
    void SaveScreenshot(const std::string& name);

    InputDriver input;

private:
    void WaitUntil(const std::function<bool()>& isDone, const Label& wanted);

    std::function<void(double)> runSeconds;
};

} // namespace Pellory
