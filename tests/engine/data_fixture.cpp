/*
 * Writes a test's file below its temporary folder, creating missing parent folders, and then
 * registers that folder with the catalogue.
 */
#include "tests/engine/data_fixture.h"

#include "engine/assets/catalogue.h"

#include <fstream>

namespace Engine {

void DataTest::WriteData(const std::string& path, std::string_view content) {
    const std::filesystem::path file = folder.Path() / path;
    std::filesystem::create_directories(file.parent_path());
    // The stream is a temporary, so the file is closed before the next statement.
    std::ofstream(file, std::ios::binary) << content;
    Catalogue::AddFolder(folder.Path());
}

} // namespace Engine
