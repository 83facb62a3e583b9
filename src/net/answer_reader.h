#pragma once

#include "net/response_hook_registry.h"
#include "platform/network/http_client.h"

namespace Nuvo {

/// An HTTP response whose body has been parsed. The members for which there are response hooks have already been
/// converted.
struct HttpAnswer {
    /// The response itself. Its body is empty, since that has become `data`.
    HttpResponse response;
    /// The parsed body: a dictionary, or null.
    Value data;
    /// Whether the response has a body that isn't a JSON object.
    bool isGarbled = false;
    std::vector<HookBatch> batches;
};

NAMED_ENUM(SubscriptionDataType, PUSHED = 0, RESPONSE = 1);

/// A call that the server asks the client to make.
struct SubscriptionCallback {
    static void Describe(Fields<SubscriptionCallback>& fields);

    std::string uri;
    std::optional<ValueDictionary> query;
};

/// A parsed message from the WebSocket: either a push, or the answer to a request. The members for which there are
/// response hooks have already been converted.
struct SubscriptionFrame {
    SubscriptionDataType type;
    /// The id of the request and the status of its answer. Both are -1 for a push.
    int id = -1;
    int status = -1;
    /// A push's payload or a response's answer: a dictionary, or null.
    Value data;
    std::vector<SubscriptionCallback> callbacks;
    std::optional<HookBatch> batch;
    /// The hooks for the members inside "data" and "metadata" of an error answer.
    std::vector<HookBatch> errorBatches;
};

/// Reads answers for a remote client on the network thread. That thread may still use the reader after the client has
/// been destroyed. The reader never logs the text of an answer that it can't parse, because answers contain access
/// tokens.
class AnswerReader {
public:
    explicit AnswerReader(const std::string& logPrefix) : hooks(logPrefix), logPrefix(logPrefix) {}

    HttpAnswer ReadResponse(HttpResponse response) const;
    /// Logs an error and returns nothing if the message can't be understood.
    std::optional<SubscriptionFrame> ReadFrame(const std::string& text) const;

    /// Logs an error and returns null if the text isn't a JSON object.
    Value ParseRemoteResponse(const std::string& json) const;

    /// Sets how `ReadFrame` treats the answer to this WebSocket request: whether it removes the members for which there
    /// are response hooks.
    void SetRemovesProcessedKeys(int requestId, bool removes);

    ResponseHookRegistry hooks;

private:
    std::vector<HookBatch> CollectErrorDetails(const Value& answer) const;
    SubscriptionFrame ReadResponsePayload(const ValueDictionary& payload) const;
    SubscriptionFrame ReadPushPayload(const ValueDictionary& payload) const;
    bool RemovesProcessedKeys(int requestId) const;

    const std::string logPrefix;
    mutable std::mutex mutex;
    HashSet<int> requestsRemovingKeys;
};

} // namespace Nuvo
