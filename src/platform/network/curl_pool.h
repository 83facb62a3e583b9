#pragma once

#include "runtime/namespaces.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/posix/stream_descriptor.hpp>
#include <boost/asio/steady_timer.hpp>
#include <curl/curl.h>

#include <functional>
#include <map>
#include <memory>

namespace Engine {

/// A libcurl multi handle and its connections, driven by the network thread's event loop. Its
/// transfers keep it alive; when it goes, its connections close.
class CurlPool : public std::enable_shared_from_this<CurlPool> {
public:
    using EndHandler = std::function<void(CURLcode)>;

    explicit CurlPool(boost::asio::io_context& context);
    ~CurlPool();

    void Add(CURL* easy, EndHandler onEnded);
    /// Its handler is dropped unheard.
    void Remove(CURL* easy);

private:
    /// A socket of libcurl's that the event loop watches but does not own.
    struct Watch {
        Watch(boost::asio::io_context& context, curl_socket_t socket) : descriptor(context, socket) {}
        ~Watch() { descriptor.release(); }

        boost::asio::posix::stream_descriptor descriptor;
        /// Both are sets of `CURL_POLL_IN` and `CURL_POLL_OUT`.
        int wanted = 0;
        int awaited = 0;
    };

    static int OnSocketChanged(CURL*, curl_socket_t socket, int wanted, void* self, void*);
    static int OnTimerChanged(CURLM*, long milliseconds, void* self);

    void Await(const std::shared_ptr<Watch>& watch, int event);
    void Advance(curl_socket_t socket, int events);

    boost::asio::io_context& context;
    boost::asio::steady_timer timer;
    std::map<curl_socket_t, std::shared_ptr<Watch>> watches;
    std::map<CURL*, EndHandler> transfers;
    CURLM* multi;
};

} // namespace Engine
