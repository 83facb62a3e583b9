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

/// A libcurl multi handle and its connections, driven by the network thread's event loop. Its
/// transfers keep it alive; when it goes, its connections close.
///
/// Its sockets are watched only between calls into libcurl, and asked for anew after each. libcurl's
/// socket callback would save that, but version 7.88 closes a connecting socket before it tells.
class CurlPool : public std::enable_shared_from_this<CurlPool> {
public:
    using EndHandler = std::function<void(CURLcode)>;

    explicit CurlPool(boost::asio::io_context& context);
    ~CurlPool();

    void Add(CURL* easy, EndHandler onEnded);
    /// Its handler is dropped unheard.
    void Remove(CURL* easy);

private:
    void Advance();
    void Watch();
    void StopWatching();

    void RememberConnection(CURL* ended);
    void RetireClosedConnections();
    static int CloseSocket(void* self, curl_socket_t socket);

    boost::asio::steady_timer timer;
    std::list<boost::asio::posix::stream_descriptor> watched;
    std::map<CURL*, EndHandler> transfers;
    /// The sockets that libcurl has kept after a transfer, whether idle or in use again.
    std::set<curl_socket_t> keptAlive;
    CURLM* multi;
};

} // namespace Engine
