#pragma once

#include "runtime/namespaces.h"

#include <memory>
#include <thread>

namespace boost::asio {
class io_context;
}

namespace Engine {

/// The one thread that serves every socket, so that answers are handled in the order of their arrival.
/// It runs while the main thread holds it, and ends once the connections on it have wound up.
class NetworkThread {
public:
    static std::shared_ptr<NetworkThread> Share();

    NetworkThread();
    ~NetworkThread();

    boost::asio::io_context& Context() const { return *context; }
    /// For other threads that may outlast this one. What they then post is dropped.
    const std::shared_ptr<boost::asio::io_context>& ShareContext() const { return context; }

private:
    void Run();

    std::shared_ptr<boost::asio::io_context> context;
    std::thread thread;
};

} // namespace Engine
