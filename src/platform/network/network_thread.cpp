#include "platform/network/network_thread.h"

#include "runtime/console.h"

#include <boost/asio/io_context.hpp>

#include <csignal>

namespace Engine {
namespace {

/// Blocks the signal SIGPIPE on this thread. Otherwise, the process would end when TLS writes to a connection that the
/// server has closed.
void BlockBrokenPipeSignal() {
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
}

} // namespace

std::shared_ptr<NetworkThread> NetworkThread::Share() {
    static std::weak_ptr<NetworkThread> running;
    std::shared_ptr<NetworkThread> shared = running.lock();
    if (!shared)
        running = shared = std::make_shared<NetworkThread>();
    return shared;
}

NetworkThread::NetworkThread() : context(std::make_shared<boost::asio::io_context>(1)) {
    // Until `on_work_finished`, `run` waits for new tasks when there are none left.
    context->get_executor().on_work_started();
    thread = std::thread(&NetworkThread::Run, this);
}

NetworkThread::~NetworkThread() {
    context->get_executor().on_work_finished();
    thread.join();
}

void NetworkThread::Run() {
    BlockBrokenPipeSignal();
    // `run` ends early if a task throws an exception.
    while (!context->stopped())
        RunAndLogErrors(/*context=*/nullptr, [this] { context->run(); });
}

} // namespace Engine
