#pragma once

#include "tests/engine/engine_fixture.h"
#include "tests/support/temp_folder.h"

namespace Engine {

/// A running engine with a data folder for the test's own files. They replace shipped files with the same path.
class DataTest : public EngineTest {
protected:
    /// Writes a data file such as "views/door.xml". Objects that are already loaded don't change.
    void WriteData(const std::string& path, std::string_view content);

private:
    TempFolder folder;
};

} // namespace Engine
