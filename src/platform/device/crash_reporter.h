#pragma once

#include "runtime/dictionary.h"

#include <mutex>
#include <string>
#include <vector>

namespace Engine {

/// The local stand-in for the crash-reporting service, which only keeps what it is told. Safe on any thread.
class CrashReporter {
public:
    static CrashReporter& Instance();

    void SetUserId(std::string id);
    /// Goes with every report.
    void SetCustomKey(const std::string& key, std::string value);
    /// A line of the trail that leads up to a report.
    void Log(std::string line);
    /// An error that the program survived.
    void RecordException(std::string message);

    std::string UserId() const;
    std::optional<std::string> CustomKey(const std::string& key) const;
    /// The latest, oldest first.
    std::vector<std::string> LatestLines() const;
    /// These two give the latest since the last call, oldest first.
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
