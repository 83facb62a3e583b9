#pragma once

#include "runtime/dictionary.h"

#include <mutex>
#include <string>
#include <vector>

namespace Engine {

/// A local stand-in for the service that collects crash reports. It sends nothing, and only stores its input. Can be
/// used on any thread.
class CrashReporter {
public:
    static CrashReporter& Instance();

    void SetUserId(std::string id);
    /// Sets a value that is part of every report.
    void SetCustomKey(const std::string& key, std::string value);
    /// Adds a line to the log that is part of every report.
    void Log(std::string line);
    /// Reports an error that didn't end the program.
    void RecordException(std::string message);

    std::string UserId() const;
    std::optional<std::string> CustomKey(const std::string& key) const;
    /// Returns the latest lines of the log, with the oldest first.
    std::vector<std::string> LatestLines() const;
    /// Returns the latest lines of the log, with the oldest first, and removes them. The next function does the same
    /// with the recorded errors.
    std::vector<std::string> TakeLines();
    std::vector<std::string> TakeExceptions();

private:
    mutable std::mutex mutex;
    std::string userId;
    Dictionary<std::string, std::string> customKeys;
    std::vector<std::string> lines;
    std::vector<std::string> exceptions;
};

} // namespace Engine
