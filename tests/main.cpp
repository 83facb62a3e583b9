#include "runtime/console.h"

#include <gmock/gmock.h>

/// Returns options for ThreadSanitizer, which calls this function. It would otherwise report races inside of libraries,
/// because it can't see how they synchronise their threads.
extern "C" const char* __tsan_default_options() {
    return "ignore_noninstrumented_modules=1:external_symbolizer_path=/usr/lib/llvm-19/bin/llvm-symbolizer";
}

int main(int argc, char** argv) {
    testing::InitGoogleMock(&argc, argv);
    Engine::Console::SetWriter([](Engine::LogType type, const std::string& line) {
        if (type >= Engine::LogType::Error)
            ADD_FAILURE() << "Unexpected error in the log: " << line;
    });
    return RUN_ALL_TESTS();
}
