#pragma once

#include "net/response_hook_registry.h"
#include "platform/network/http_client.h"

namespace Nuvo {

/// An HTTP response with its body parsed and its hooked members converted.
struct HttpAnswer {
    /// Without its body.
    HttpResponse response;
    /// A dictionary, or null.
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

/// A frame from the subscription server, likewise.
struct SubscriptionFrame {
    SubscriptionDataType type;
    /// Of a response.
    int id = -1;
    int status = -1;
    /// A push's payload or a response's answer: a dictionary, or null.
    Value data;
    std::vector<SubscriptionCallback> callbacks;
    std::optional<HookBatch> batch;
    /// From the "data" and "metadata" of an error answer.
    std::vector<HookBatch> errorBatches;
};

/// The part of a remote client that works on the network thread, and may outlive the client there.
/// It never logs what it cannot parse, because answers carry tokens.
class AnswerReader {
public:
    explicit AnswerReader(const std::string& logPrefix) : hooks(logPrefix), logPrefix(logPrefix) {}

    HttpAnswer ReadResponse(HttpResponse response) const;
    /// Nothing, and a line in the log, for a frame that makes no sense.
    std::optional<SubscriptionFrame> ReadFrame(const std::string& text) const;

    /// Null, and a line in the log, when the text is not a JSON object.
    Value ParseRemoteResponse(const std::string& json) const;

    /// Whether the answer to a WebSocket request is to lose its hooked members.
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
