#pragma once

#include "runtime/namespaces.h"

#include <mutex>
#include <string>
#include <vector>

namespace Engine {

/// The local stand-in for the crash-reporting service, which only keeps what it is told. Safe on any thread.
class CrashReporter {
public:
    static CrashReporter& Instance();

    /// An error that the program survived.
    void RecordException(std::string message);

    /// The latest of those since the last call, oldest first.
    std::vector<std::string> TakeExceptions();

private:
    std::mutex mutex;
    std::vector<std::string> exceptions;
};

} // namespace Engine
