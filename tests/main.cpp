#include "runtime/console.h"

#include <gmock/gmock.h>

int main(int argc, char** argv) {
    testing::InitGoogleMock(&argc, argv);
    Engine::Console::SetWriter([](Engine::LogType type, const std::string& line) {
        if (type >= Engine::LogType::Error)
            ADD_FAILURE() << "Unexpected error in the log: " << line;
    });
    return RUN_ALL_TESTS();
}
