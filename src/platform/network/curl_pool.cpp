#include "platform/network/curl_pool.h"

namespace Engine {

using boost::asio::posix::stream_descriptor;
using boost::system::error_code;

CurlPool::CurlPool(boost::asio::io_context& context) : context(context), timer(context), multi(curl_multi_init()) {
    curl_multi_setopt(multi, CURLMOPT_SOCKETFUNCTION, &OnSocketChanged);
    curl_multi_setopt(multi, CURLMOPT_SOCKETDATA, this);
    curl_multi_setopt(multi, CURLMOPT_TIMERFUNCTION, &OnTimerChanged);
    curl_multi_setopt(multi, CURLMOPT_TIMERDATA, this);
}

CurlPool::~CurlPool() {
    curl_multi_cleanup(multi);
}

void CurlPool::Add(CURL* easy, EndHandler onEnded) {
    if (curl_multi_add_handle(multi, easy) != CURLM_OK)
        return onEnded(CURLE_FAILED_INIT);
    transfers[easy] = std::move(onEnded);
    // Starting at once saves a turn of the event loop.
    Advance(CURL_SOCKET_TIMEOUT, 0);
}

void CurlPool::Remove(CURL* easy) {
    curl_multi_remove_handle(multi, easy);
    transfers.erase(easy);
}

int CurlPool::OnSocketChanged(CURL*, curl_socket_t socket, int wanted, void* self, void*) {
    auto& pool = *static_cast<CurlPool*>(self);
    if (wanted == CURL_POLL_REMOVE) {
        pool.watches.erase(socket);
        return 0;
    }
    std::shared_ptr<Watch>& watch = pool.watches[socket];
    if (!watch)
        watch = std::make_shared<Watch>(pool.context, socket);
    watch->wanted = wanted;
    pool.Await(watch, CURL_POLL_IN);
    pool.Await(watch, CURL_POLL_OUT);
    return 0;
}

int CurlPool::OnTimerChanged(CURLM*, long milliseconds, void* self) {
    auto& pool = *static_cast<CurlPool*>(self);
    if (milliseconds < 0) {
        pool.timer.cancel();
        return 0;
    }
    pool.timer.expires_after(std::chrono::milliseconds(milliseconds));
    pool.timer.async_wait([weak = pool.weak_from_this()](error_code cancelled) {
        if (const auto pool = weak.lock(); pool && !cancelled)
            pool->Advance(CURL_SOCKET_TIMEOUT, 0);
    });
    return 0;
}

void CurlPool::Await(const std::shared_ptr<Watch>& watch, int event) {
    if (!(watch->wanted & event) || (watch->awaited & event))
        return;
    watch->awaited |= event;
    const auto wait = event == CURL_POLL_IN ? stream_descriptor::wait_read : stream_descriptor::wait_write;
    watch->descriptor.async_wait(wait, [this, event, weak = std::weak_ptr(watch)](error_code) {
        // No reference to the watch is held while libcurl runs: it may close the socket and reuse the number.
        if (weak.expired())
            return;
        const auto self = shared_from_this();
        weak.lock()->awaited &= ~event;
        const curl_socket_t socket = weak.lock()->descriptor.native_handle();
        Advance(socket, event == CURL_POLL_IN ? CURL_CSELECT_IN : CURL_CSELECT_OUT);
        if (const auto watch = weak.lock())
            Await(watch, event);
    });
}

void CurlPool::Advance(curl_socket_t socket, int events) {
    const auto self = shared_from_this();
    int count = 0;
    curl_multi_socket_action(multi, socket, events, &count);
    while (const CURLMsg* message = curl_multi_info_read(multi, &count)) {
        const CURLcode result = message->data.result;
        const EndHandler onEnded = std::move(transfers.at(message->easy_handle));
        Remove(message->easy_handle);
        onEnded(result);
    }
}

} // namespace Engine
