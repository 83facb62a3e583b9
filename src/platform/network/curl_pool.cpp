#include "platform/network/curl_pool.h"

#include "runtime/console.h"

#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <array>

namespace Engine {
namespace {

using boost::asio::posix::stream_descriptor;

/// While there are transfers, libcurl runs again after this time at the latest, even if nothing has happened on its
/// sockets. Some of its tasks have no socket that could be watched.
constexpr long longestWaitMilliseconds = 100;

/// Discards all data that has arrived on the socket. Returns false if there was none.
bool DiscardInput(curl_socket_t socket) {
    std::array<char, 4096> bytes;
    bool hadInput = false;
    while (recv(socket, bytes.data(), bytes.size(), MSG_DONTWAIT) > 0)
        hadInput = true;
    return hadInput;
}

} // namespace

CurlPool::CurlPool(boost::asio::io_context& context) : timer(context), multi(curl_multi_init()) {}

CurlPool::~CurlPool() {
    StopWatchingSockets();
    curl_multi_cleanup(multi);
}

void CurlPool::Add(CURL* easy, EndHandler onEnded) {
    DropConnectionsClosedByServer();
    // `CloseSocket` tells the pool which of the `keptAliveSockets` no longer exist.
    curl_easy_setopt(easy, CURLOPT_CLOSESOCKETFUNCTION, &CloseSocket);
    curl_easy_setopt(easy, CURLOPT_CLOSESOCKETDATA, this);
    if (curl_multi_add_handle(multi, easy) != CURLM_OK)
        return onEnded(CURLE_FAILED_INIT);
    transfers[easy] = std::move(onEnded);
    Advance();
}

void CurlPool::Remove(CURL* easy) {
    if (transfers.erase(easy) == 0)
        return;
    StopWatchingSockets();
    curl_multi_remove_handle(multi, easy);
    WatchSockets();
}

void CurlPool::Advance() {
    // The transfers that end below release their references to this pool.
    const auto keepAlive = shared_from_this();
    // libcurl may open and close sockets below, so the pool doesn't watch them meanwhile.
    StopWatchingSockets();
    int count = 0;
    curl_multi_perform(multi, &count);
    while (const CURLMsg* message = curl_multi_info_read(multi, &count)) {
        const CURLcode result = message->data.result;
        const auto transfer = transfers.extract(message->easy_handle);
        CURL* easy = transfer.key();
        const EndHandler& onEnded = transfer.mapped();
        RememberIdleConnection(easy);
        curl_multi_remove_handle(multi, easy);
        RunAndLogErrors(/*context=*/nullptr, [&] { onEnded(result); });
    }
    WatchSockets();
}

void CurlPool::WatchSockets() {
    if (transfers.empty())
        return;
    // `StopWatchingSockets` cancels the waits below that haven't ended yet. They then call `onReady` with an error.
    const auto onReady = [weak = weak_from_this()](boost::system::error_code cancelled) {
        if (const auto pool = weak.lock(); pool && !cancelled)
            pool->Advance();
    };

    fd_set toRead{}, toWrite{}, exceptional{};
    int highestSocket = -1;
    curl_multi_fdset(multi, &toRead, &toWrite, &exceptional, &highestSocket);
    for (int socket = 0; socket <= highestSocket; ++socket) {
        if (FD_ISSET(socket, &toRead) || FD_ISSET(socket, &toWrite))
            watchedSockets.emplace_back(timer.get_executor(), socket);
        if (FD_ISSET(socket, &toRead))
            watchedSockets.back().async_wait(stream_descriptor::wait_read, onReady);
        if (FD_ISSET(socket, &toWrite))
            watchedSockets.back().async_wait(stream_descriptor::wait_write, onReady);
    }

    long wait = -1;
    curl_multi_timeout(multi, &wait);
    timer.expires_after(
        std::chrono::milliseconds(wait < 0 ? longestWaitMilliseconds : std::min(wait, longestWaitMilliseconds)));
    timer.async_wait(onReady);
}

void CurlPool::StopWatchingSockets() {
    for (stream_descriptor& socket : watchedSockets)
        socket.release();
    watchedSockets.clear();
    timer.cancel();
}

void CurlPool::RememberIdleConnection(CURL* ended) {
    curl_socket_t socket = CURL_SOCKET_BAD;
    curl_easy_getinfo(ended, CURLINFO_ACTIVESOCKET, &socket);
    // libcurl may use the connection again. `DropConnectionsClosedByServer` then finds its socket in `watchedSockets`,
    // and leaves it alone. Sockets from `FD_SETSIZE` on aren't remembered, because `WatchSockets` can't watch them.
    if (socket != CURL_SOCKET_BAD && socket < FD_SETSIZE)
        keptAliveSockets.insert(socket);
}

// Shuts down idle connections that the server has closed, so that libcurl opens a new one for the next request. libcurl
// 7.88 doesn't notice this by itself: it takes the TLS alert that the server sends before closing as a sign that the
// connection is still open.
void CurlPool::DropConnectionsClosedByServer() {
    for (const curl_socket_t socket : keptAliveSockets) {
        const bool isInUse = std::ranges::any_of(
            watchedSockets, [&](stream_descriptor& each) { return each.native_handle() == socket; });
        if (isInUse)
            continue;
        // Without a request, a server usually only sends something if it is about to close the connection.
        const bool hadInput = DiscardInput(socket);
        if (hadInput)
            shutdown(socket, SHUT_RD);
    }
}

int CurlPool::CloseSocket(void* self, curl_socket_t socket) {
    static_cast<CurlPool*>(self)->keptAliveSockets.erase(socket);
    return close(socket);
}

} // namespace Engine
