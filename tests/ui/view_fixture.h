#pragma once

#include "tests/engine/data_fixture.h"
#include "tests/engine/input_driver.h"
#include "ui/views/view_manager.h"

namespace Nuvo {

/// A running engine with the components of `src/ui/` and the shipped view manager.
class ViewTest : public DataTest {
protected:
    ViewTest();

    /// Returns the view manager, which is created at the first call. If a test changes the view manager's data files,
    /// it must do so before.
    ViewManager& Views();

    /// Runs the frames that loading a view takes.
    void FinishLoading() { RunFrames(2); }
    /// Presents a view and runs the frames in which it loads, but not those of its transition. Returns null if the view
    /// hasn't loaded by then.
    Handle<ViewController> Show(const std::string& address, const std::string& layer = "dialog",
                                const ListRef& args = {});
    /// Returns the controller of a view, or null if there is no such view or it is still loading.
    Handle<ViewController> ControllerOf(ViewHash hash);

    InputDriver input{[this] { RunFrames(); }};
};

} // namespace Nuvo
