#pragma once

#include "tests/engine/data_fixture.h"
#include "tests/engine/input_driver.h"
#include "ui/views/view_manager.h"

namespace Nuvo {

/// An engine that knows the interface layer's types, with the shipped view manager and its layers.
class ViewTest : public DataTest {
protected:
    ViewTest();

    /// Starts the manager on first use, so write the test's data before.
    ViewManager& Views();

    /// Runs the frames that a load takes.
    void FinishLoading() { RunFrames(2); }
    /// Presents a view and waits for it to load, though not for its transition. Null if it is not up by then.
    Handle<ViewController> Show(const std::string& address, const std::string& layer = "dialog",
                                const ValueList& args = {});
    /// Null unless the view has loaded.
    Handle<ViewController> ControllerOf(ViewHash hash);

    InputDriver input{[this] { RunFrames(); }};
};

} // namespace Nuvo
