/*
 * Sends HTTP requests from the main thread and runs them with libcurl on the network thread.
 * `Send` returns a handle at once and posts the actual start, which enters the transfer in the
 * session and the pool. Results, cancellations and the client's destruction all lead to
 * `Transfer::End`, where the first call wins.
 */
#include "platform/network/curl_http_client.h"

#include "platform/network/curl_pool.h"
#include "platform/network/curl_transfer.h"
#include "platform/network/network_thread.h"
#include "runtime/error.h"

#include <boost/asio/post.hpp>

#include <set>

namespace Engine {
namespace {

class Transfer;

/// The part of an HTTP client's data that only the network thread uses.
struct Session {
    // Running transfers hold their own references, so resetting this one closes the connections
    // only after the last of them has ended.
    std::shared_ptr<CurlPool> pool;
    // Keeps a transfer alive even if the caller drops its handle.
    std::set<std::shared_ptr<Transfer>> running;
};

class Transfer final : public HttpTransfer, public std::enable_shared_from_this<Transfer> {
public:
    explicit Transfer(const std::shared_ptr<NetworkThread>& thread) : thread(thread) {}

    void Cancel(HttpOutcome outcome) override {
        if (const auto running = thread.lock())
            post(running->Context(), [self = shared_from_this(), outcome] { self->End({.outcome = outcome}); });
    }

    void Start(Session& owner, HttpRequest request, HttpClient::Handler handler) {
        // A plain pointer is enough, because the client's destructor ends the running transfers
        // while it still holds the session.
        session = &owner;
        session->running.insert(shared_from_this());
        onEnded = std::move(handler);
        pool = session->pool;
        curl = std::make_unique<CurlTransfer>(std::move(request), [this](HttpProgress now) { progress = now; });
        // Must come last: if libcurl rejects the transfer, `Add` calls the handler immediately,
        // and `End` needs the members set above.
        pool->Add(curl->Easy(),
                  [self = shared_from_this()](CURLcode result) { self->End(self->curl->TakeResponse(result)); });
    }

    void Abandon() {
        onEnded = nullptr;
        End({});
    }

private:
    void End(HttpResponse response) {
        // No `curl` means that the transfer has already ended, for example if `Cancel` comes after
        // the response.
        if (!curl)
            return;
        response.wasSent = progress != HttpProgress::Connecting;
        // The session and libcurl's pool may release their references to this transfer below.
        const auto keepAlive = shared_from_this();
        session->running.erase(keepAlive);
        // The handle must leave the pool before `curl` is destroyed. If the pool itself reported
        // the end, this does nothing.
        pool->Remove(curl->Easy());
        curl = nullptr;
        pool = nullptr;
        if (onEnded)
            std::exchange(onEnded, nullptr)(std::move(response));
        progress = HttpProgress::Ended;
    }

    /// This is the only member of this class that the main thread uses.
    const std::weak_ptr<NetworkThread> thread;
    Session* session = nullptr;
    std::shared_ptr<CurlPool> pool;
    std::unique_ptr<CurlTransfer> curl;
    HttpClient::Handler onEnded;
};

class CurlHttpClient final : public HttpClient {
public:
    ~CurlHttpClient() override {
        post(thread->Context(), [session = std::move(session)] {
            // Iterates over a copy, because `Abandon` removes the transfer from `running`.
            for (const auto& transfer : std::set(session->running))
                transfer->Abandon();
        });
    }

    std::shared_ptr<HttpTransfer> Send(HttpRequest request, Handler onEnded) override {
        auto transfer = std::make_shared<Transfer>(thread);
        boost::asio::io_context& context = thread->Context();
        post(context, [&context, session = session, transfer, request = std::move(request),
                       onEnded = std::move(onEnded)]() mutable {
            // Also makes a new pool after `CloseIdleConnections`.
            if (!session->pool)
                session->pool = std::make_shared<CurlPool>(context);
            transfer->Start(*session, std::move(request), std::move(onEnded));
        });
        return transfer;
    }

    void CloseIdleConnections() override {
        post(thread->Context(), [session = session] { session->pool = nullptr; });
    }

private:
    std::shared_ptr<NetworkThread> thread = NetworkThread::Share();
    std::shared_ptr<Session> session = std::make_shared<Session>();
};

} // namespace

std::unique_ptr<HttpClient> CreateCurlHttpClient() {
    // Runs once, on the first call. A failure is remembered, so later calls throw as well.
    static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);
    if (started != CURLE_OK)
        throw IoError(std::string("Cannot start the HTTP client: ") + curl_easy_strerror(started));
    return std::make_unique<CurlHttpClient>();
}

} // namespace Engine
