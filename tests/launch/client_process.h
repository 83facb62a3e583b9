#pragma once

#include "runtime/time_span.h"
#include "runtime/value.h"
#include "tests/support/temp_folder.h"

namespace Pellory {

/// One end of a socket over which JSON values are sent, one on each line.
class JsonLine {
public:
    explicit JsonLine(int socket) : socket(socket) {}
    JsonLine(const JsonLine&) = delete;
    JsonLine& operator=(const JsonLine&) = delete;
    ~JsonLine();

    void Write(const Value& value) const;
    /// Waits for the next value from the other process. Returns null if that process has ended or closed the
    /// connection.
    std::optional<Value> Read();

private:
    const int socket;
    std::string buffer;
};

/// Another process of this test program, which runs a client of its own. It executes one disabled test, frame by frame,
/// and follows the commands that are given to `Tell`.
class ClientProcess {
public:
    /// The names of two environment variables of the process. The first contains the path of its client configuration
    /// file, and the second the seed of its random numbers.
    static constexpr const char* serverVariable = "PELLORY_COMMON_SERVER";
    static constexpr const char* seedVariable = "PELLORY_CLIENT_SEED";

    ClientProcess(const std::string& test, const std::filesystem::path& configuration, int seed);
    ClientProcess(const ClientProcess&) = delete;
    ClientProcess& operator=(const ClientProcess&) = delete;
    ~ClientProcess();

    TimeSpan Time() const { return TimeSpan::FromTicks(state.Get("time").As<int64_t>()); }
    bool IsIdle() const { return order.IsNull() && state.Get("is_idle").As<bool>(); }

    void Tell(const Value& newOrder) { order = newOrder; }
    /// Makes the process play one frame, and waits until it has done so. If `Tell` has received a new command, sends it
    /// to the process first. If the process has ended, throws an error that contains the last part of its output.
    void PlayFrame();
    /// Returns the latest reply of the process to a command from `Tell`. Returns null if no reply has arrived since the
    /// last `TakeAnswer`.
    Value TakeAnswer() { return std::exchange(answer, {}); }

    /// Returns the end of the process's output.
    std::string LastWords() const;

private:
    std::filesystem::path Output() const { return folder.Path() / "output"; }
    void Listen();

    const Engine::TempFolder folder;
    std::optional<JsonLine> line;
    pid_t process = 0;
    Value state;
    Value order;
    Value answer;
};

} // namespace Pellory
