#pragma once

#include "runtime/namespaces.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/posix/stream_descriptor.hpp>
#include <boost/asio/steady_timer.hpp>
#include <curl/curl.h>

#include <functional>
#include <list>
#include <map>
#include <memory>
#include <set>

namespace Engine {

/// Runs the transfers of libcurl on the network thread, and keeps their connections open for later transfers. The
/// transfers keep the pool alive. When it is destroyed, it closes its connections.
///
/// Each time after libcurl has run, the pool asks for the sockets that libcurl uses, and watches them until libcurl
/// runs again. libcurl could also report changes by a callback, but version 7.88 closes some sockets before it does so.
class CurlPool : public std::enable_shared_from_this<CurlPool> {
public:
    using EndHandler = std::function<void(CURLcode)>;

    explicit CurlPool(boost::asio::io_context& context);
    ~CurlPool();

    void Add(CURL* easy, EndHandler onEnded);
    /// Removes a transfer without running its handler.
    void Remove(CURL* easy);

private:
    void Advance();
    void WatchSockets();
    void StopWatchingSockets();

    /// Remembers the connection of a transfer that has ended, because libcurl may keep it open for later transfers.
    void RememberIdleConnection(CURL* ended);
    void DropConnectionsClosedByServer();
    static int CloseSocket(void* self, curl_socket_t socket);

    boost::asio::steady_timer timer;
    std::list<boost::asio::posix::stream_descriptor> watchedSockets;
    std::map<CURL*, EndHandler> transfers;
    /// The sockets that libcurl has kept open after a transfer. Another transfer may be using them again.
    std::set<curl_socket_t> keptAliveSockets;
    CURLM* multi;
};

} // namespace Engine
