#pragma once

#include "net/response_hook_registry.h"
#include "platform/network/http_client.h"

namespace Nuvo {

/// An HTTP response whose body has been parsed. The members that response hooks receive have already been converted to
/// the types of these hooks.
struct HttpAnswer {
    /// The response without its body, which was parsed into `data`.
    HttpResponse response;
    /// The parsed body. Null if there is no body, or if it isn't a JSON object.
    Value data;
    /// Whether the body couldn't be read as a JSON object.
    bool isGarbled = false;
    std::vector<HookBatch> hookBatches;
};

NAMED_ENUM(SubscriptionDataType, PUSHED = 0, RESPONSE = 1);

/// A call that the server asks the client to make.
struct SubscriptionCallback {
    static void Describe(Fields<SubscriptionCallback>& fields);

    std::string uri;
    std::optional<DictionaryRef> query;
};

/// A parsed message from the WebSocket: either a push, or the answer to a request. The members that response hooks
/// receive have already been converted to the types of these hooks.
struct SubscriptionFrame {
    SubscriptionDataType type;
    /// The id of the request, and the HTTP status of its answer. Both are -1 for a push, and for an answer that lacks
    /// one of them.
    int id = -1;
    int status = -1;
    /// The content of a push, or the server's answer to a request. Null if the answer isn't a dictionary.
    Value data;
    std::vector<SubscriptionCallback> requestedCalls;
    std::optional<HookBatch> hookBatch;
    /// The hooks for the members inside "data" and "metadata" of an error answer.
    std::vector<HookBatch> refusalHookBatches;
};

/// Parses the answers and pushes for one remote client, on the network thread. This thread may still use the reader
/// after the client was destroyed. The reader doesn't log the text of an invalid answer, because answers contain access
/// tokens.
class AnswerReader {
public:
    explicit AnswerReader(const std::string& logPrefix) : hooks(logPrefix), logPrefix(logPrefix) {}

    HttpAnswer ReadResponse(HttpResponse response) const;
    /// Parses a message from the WebSocket. If the message isn't valid, logs this and returns null.
    std::optional<SubscriptionFrame> ReadFrame(const std::string& text) const;

    /// Parses the text of an answer. Logs an error and returns null if the text isn't a JSON object.
    Value ParseRemoteResponse(const std::string& json) const;

    /// Sets whether `ReadFrame` removes some members from the answer to this WebSocket request: those that response
    /// hooks receive.
    void SetRemovesProcessedKeys(int requestId, bool removes);

    ResponseHookRegistry hooks;

private:
    std::vector<HookBatch> ReadMembersNestedInRefusal(const Value& answer) const;
    SubscriptionFrame ReadResponsePayload(const DictionaryRef& payload) const;
    SubscriptionFrame ReadPushPayload(const DictionaryRef& payload) const;
    bool RemovesProcessedKeys(int requestId) const;

    const std::string logPrefix;
    mutable std::mutex mutex;
    HashSet<int> requestsRemovingMembers;
};

} // namespace Nuvo
