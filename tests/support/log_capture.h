#pragma once

#include "runtime/console.h"

#include <mutex>
#include <string>
#include <vector>

namespace Engine {

/// Collects what is logged while this object exists. A logged error or exception fails the running test, unless the
/// test has taken it from here with `TakeErrors`.
class LogCapture {
public:
    LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;
    ~LogCapture();

    /// This and the next two functions return the lines of one type that were logged since their last call. Exceptions
    /// count as errors.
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
