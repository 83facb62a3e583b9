/*
 * Turns the text of a WebSocket message into a `Request`, and pairs it with a responder that keeps
 * the socket and the frame's id. An answer therefore finds its way back without the code that
 * serves the request knowing about sockets. Push frames have type 0 and no id, while responses
 * have type 1.
 */
#include "localserver/core/frames.h"

#include "runtime/format.h"
#include "runtime/json.h"

namespace LocalServer {
namespace {

constexpr int normalCloseCode = 1000;
constexpr size_t longestPath = 1000;

class FrameResponder final : public Responder {
public:
    FrameResponder(std::shared_ptr<Socket> socket, int64_t id) : socket(std::move(socket)), id(id) {}

    void Respond(const Reply& reply) override {
        // The body goes into the frame as it is, so it must already be JSON. With id 7, status 200
        // and body `{}`, the frame is
        // `{"type":1,"payload":{"id":7,"status_code":200,"response":{}}}`. An empty body leaves
        // out "response".
        const std::string response = reply.body.empty() ? "" : R"(,"response":)" + reply.body;
        socket->Send(Format(R"({{"type":1,"payload":{{"id":{0},"status_code":{1}{2}}}}})", id, reply.status, response));
    }

    void RespondAndClose(const Reply& reply) override {
        Respond(reply);
        socket->Close(normalCloseCode, {});
    }

    // Clients ignore a WebSocket message until it is complete. So this sends no part of the answer, and only cuts the
    // connection.
    void RespondInPart(const Reply&) override { Drop(); }
    void Drop() override { socket->Drop(); }

private:
    std::shared_ptr<Socket> socket;
    int64_t id;
};

} // namespace

std::optional<RequestFrame> ReadRequestFrame(std::string text, int connectionId, std::shared_ptr<Socket> socket) {
    // Text that isn't JSON becomes a null value, which then fails the check for an id.
    const Value frame = Json::TryParse(text).value_or(Value());
    const std::optional<int64_t> id = frame.Get("id").TryAs<int64_t>();
    // The length limit counts the leading slash, which is removed only afterwards.
    if (!id || !frame.Get("method").IsText() || !frame.Get("uri").IsText() ||
        frame.Get("uri").AsText().size() > longestPath)
        return std::nullopt;
    Request request{.method = frame.Get("method").AsText(),
                    .path = WithoutLeadingSlash(frame.Get("uri").AsText()),
                    .body = std::move(text), // The whole frame. `Dispatcher` limits its size for subscriptions.
                    .parameters = frame.Get("query").AsOrDefault<DictionaryRef>(),
                    .overSocket = true,
                    .connectionId = connectionId};
    for (const auto& [name, value] : frame.Get("headers").AsOrDefault<DictionaryRef>())
        request.headers.emplace_back(name, value.ToString());
    return RequestFrame{std::move(request), std::make_shared<FrameResponder>(std::move(socket), *id)};
}

std::string PushFrame(const DictionaryRef& payload) {
    return Json::Write(DictionaryRef{{"type", 0}, {"payload", payload}});
}

} // namespace LocalServer
