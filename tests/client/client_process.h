#pragma once

#include "runtime/time_span.h"
#include "runtime/value.h"
#include "tests/support/temp_folder.h"

namespace Pellory {

/// One end of a connection that carries lines of JSON.
class JsonLine {
public:
    explicit JsonLine(int socket) : socket(socket) {}
    JsonLine(const JsonLine&) = delete;
    JsonLine& operator=(const JsonLine&) = delete;
    ~JsonLine();

    void Write(const Value& value) const;
    /// Nothing once the other end is closed.
    std::optional<Value> Read();

private:
    const int socket;
    std::string buffer;
};

/// Another process of this test program, with a client of its own. It runs one disabled test, a frame at a time, and
/// does what it is told to.
class ClientProcess {
public:
    /// What the process finds in its environment: the client configuration file, and its seed.
    static constexpr const char* serverVariable = "PELLORY_COMMON_SERVER";
    static constexpr const char* seedVariable = "PELLORY_CLIENT_SEED";

    ClientProcess(const std::string& test, const std::filesystem::path& configuration, int seed);
    ClientProcess(const ClientProcess&) = delete;
    ClientProcess& operator=(const ClientProcess&) = delete;
    ~ClientProcess();

    TimeSpan Time() const { return TimeSpan::FromTicks(state.Get("time").As<int64_t>()); }
    bool IsIdle() const { return order.IsNull() && state.Get("is_idle").As<bool>(); }

    void Tell(const Value& newOrder) { order = newOrder; }
    /// Throws, with what it last said, when the process has ended.
    void PlayFrame();
    /// What it has answered since the last time, or null.
    Value TakeAnswer() { return std::exchange(answer, {}); }

    /// The end of what it has printed.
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
