#pragma once

#include "runtime/console.h"

#include <mutex>
#include <string>
#include <vector>

namespace Engine {

/// Collects the console's lines for as long as it lives. Outside one, a logged error or exception
/// fails the running test; inside one, only those that the test has not taken by its end do.
class LogCapture {
public:
    LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;
    ~LogCapture();

    /// Each returns the lines of its type since the last call. Errors include exceptions.
    std::vector<std::string> TakeErrors();
    std::vector<std::string> TakeWarnings();
    std::vector<std::string> TakeMessages();

private:
    std::vector<std::string> Take(std::vector<std::string>& lines);

    std::mutex mutex;
    std::vector<std::string> errors;
    std::vector<std::string> warnings;
    std::vector<std::string> messages;
    Console::Writer previous;
};

} // namespace Engine
