#pragma once

#include "runtime/namespaces.h"

#include <memory>
#include <thread>

namespace boost::asio {
class io_context;
}

namespace Engine {

/// The thread that handles the sockets of all HTTP clients and WebSockets. There is only one, so that responses are
/// handled in the order in which they arrive. It ends when the last client and the last WebSocket have been destroyed.
class NetworkThread {
public:
    static std::shared_ptr<NetworkThread> Share();

    NetworkThread();
    ~NetworkThread();

    boost::asio::io_context& Context() const { return *context; }
    /// Returns the context for use on other threads, which may run longer than this one. If they post a task after the
    /// end of this thread, the task doesn't run.
    const std::shared_ptr<boost::asio::io_context>& ShareContext() const { return context; }

private:
    void Run();

    std::shared_ptr<boost::asio::io_context> context;
    std::thread thread;
};

} // namespace Engine
