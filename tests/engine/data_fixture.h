#pragma once

#include "tests/engine/engine_fixture.h"
#include "tests/support/temp_folder.h"

namespace Engine {

/// An engine with a data folder of the test's own in front of the shipped one.
class DataTest : public EngineTest {
protected:
    /// Writes a file such as "views/door.xml". Call it before loading anything.
    void WriteData(const std::string& path, std::string_view content);

private:
    TempFolder folder;
};

} // namespace Engine
