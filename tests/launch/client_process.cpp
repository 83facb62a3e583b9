/*
 * Runs a second client in a process of its own and drives it over a pair of connected sockets. The
 * child is this same executable, started with a filter that selects one test. It speaks first: the
 * constructor waits for a message, and from then on `PlayFrame` sends one line and waits for one
 * line, which keeps both processes in step. Each message replaces the known state, whereas an
 * answer is kept until it is taken or a newer one arrives.
 */
#include "tests/launch/client_process.h"

#include "runtime/files.h"
#include "runtime/format.h"
#include "runtime/json.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

namespace Pellory {
namespace {

constexpr size_t lengthOfLastWords = 16'000;

} // namespace

JsonLine::~JsonLine() {
    close(socket);
}

// `send` may accept just a part of the text, so the loop continues after the bytes already
// written. MSG_NOSIGNAL prevents a closed connection from ending this process with SIGPIPE.
void JsonLine::Write(const Value& value) const {
    const std::string text = Json::Write(value) + "\n";
    // A closed connection isn't reported here, because the next `Read` will notice it.
    for (ssize_t written = 0, count = 1; written < std::ssize(text) && count > 0; written += count)
        count = send(socket, text.data() + written, text.size() - static_cast<size_t>(written), MSG_NOSIGNAL);
}

std::optional<Value> JsonLine::Read() {
    size_t end;
    // One `recv` can bring half a line or several lines. Whatever follows the first newline stays
    // in `buffer` for the next call.
    while ((end = buffer.find('\n')) == std::string::npos) {
        char chunk[65536];
        const ssize_t count = recv(socket, chunk, sizeof chunk, 0);
        if (count <= 0)
            return std::nullopt;
        buffer.append(chunk, static_cast<size_t>(count));
    }
    const Value value = Json::Parse(buffer.substr(0, end));
    buffer.erase(0, end + 1);
    return value;
}

ClientProcess::ClientProcess(const std::string& test, const std::filesystem::path& configuration, int seed) {
    int ends[2];
    // Both ends are closed on exec. The child still gets its end, because the copy that is made on
    // its standard input doesn't inherit that flag.
    EXPECT_EQ(socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends), 0);
    line.emplace(ends[0]);
    setenv(serverVariable, configuration.c_str(), 1);
    setenv(seedVariable, ToText(seed).c_str(), 1);
    const std::string filter = "--gtest_filter=" + test;
    char* arguments[] = {const_cast<char*>("client"), const_cast<char*>(filter.c_str()),
                         const_cast<char*>("--gtest_also_run_disabled_tests"), nullptr};
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDIN_FILENO);
    posix_spawn_file_actions_addopen(&actions, STDOUT_FILENO, Output().c_str(), O_WRONLY | O_CREAT, 0600);
    // Has to come after standard output is opened, since it copies that descriptor.
    posix_spawn_file_actions_adddup2(&actions, STDOUT_FILENO, STDERR_FILENO);
    EXPECT_EQ(posix_spawn(&process, "/proc/self/exe", &actions, nullptr, arguments, environ), 0);
    posix_spawn_file_actions_destroy(&actions);
    // If this process kept the child's end open, `Read` would not notice that the child has ended.
    close(ends[1]);
    // Fills `state` before anyone can call `Time` or `IsIdle`.
    Listen();
}

ClientProcess::~ClientProcess() {
    // The process is killed and reaped before the members are destroyed, so it no longer writes to
    // the folder when that goes.
    kill(process, SIGKILL);
    waitpid(process, nullptr, 0);
}

void ClientProcess::PlayFrame() {
    // Empties `order`, so that a command is sent once. Without a command, a null goes out, and the
    // child still plays its frame.
    line->Write(std::exchange(order, {}));
    Listen();
}

std::string ClientProcess::LastWords() const {
    const std::string said = ReadFile(Output());
    // The smaller length keeps the start from falling below zero: 500 bytes are returned whole,
    // and of 20,000 the first 4,000 are left out.
    return said.substr(said.size() - std::min(said.size(), lengthOfLastWords));
}

void ClientProcess::Listen() {
    const std::optional<Value> heard = line->Read();
    if (!heard)
        throw InvalidOperationError("A client has ended:\n" + LastWords());
    state = *heard;
    if (const Value& said = state.Get("answer"); !said.IsNull())
        answer = said;
}

} // namespace Pellory
