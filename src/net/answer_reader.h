#pragma once

#include "net/response_hook_registry.h"
#include "platform/network/http_client.h"

namespace Nuvo {

/// An HTTP response whose body has been parsed. The members that response hooks receive have already been converted.
struct HttpAnswer {
    /// The response itself. Its body is empty, since that has become `data`.
    HttpResponse response;
    /// The parsed body: a dictionary, or null.
    Value data;
    /// There was a body, but it was no JSON object.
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

/// A message from the subscription server, parsed and converted in the same way as an `HttpAnswer`.
struct SubscriptionFrame {
    SubscriptionDataType type;
    /// The id of the request and the status of the answer. Only a response has them.
    int id = -1;
    int status = -1;
    /// A push's payload or a response's answer: a dictionary, or null.
    Value data;
    std::vector<SubscriptionCallback> callbacks;
    std::optional<HookBatch> batch;
    /// From the "data" and "metadata" of an error answer.
    std::vector<HookBatch> errorBatches;
};

/// The part of a remote client that reads answers on the network thread, where it may still be in use when the client
/// is gone. It never logs the text of an answer that it can't parse, because answers contain access tokens.
class AnswerReader {
public:
    explicit AnswerReader(const std::string& logPrefix) : hooks(logPrefix), logPrefix(logPrefix) {}

    HttpAnswer ReadResponse(HttpResponse response) const;
    /// Logs an error and returns nothing if the message can't be understood.
    std::optional<SubscriptionFrame> ReadFrame(const std::string& text) const;

    /// Logs an error and returns null if the text isn't a JSON object.
    Value ParseRemoteResponse(const std::string& json) const;

    /// Sets whether the members that response hooks have taken are removed from the answer to this WebSocket request.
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
