#include "net/answer_reader.h"

#include "foundation/logging/logging.h"
#include "net/json_utility.h"
#include "runtime/console.h"

#include <algorithm>

namespace Nuvo {
namespace {

constexpr int noContent = 204;

/// The maximum result of `EstimateValueCount` for an answer or a push. Without this limit, a text of moderate size
/// could exhaust the memory, because a parsed value can take much more space than its text.
constexpr ptrdiff_t maxValueCount = 5'000'000;

/// Estimates the number of values without parsing the text. The result may be too high, for example because texts can
/// also contain commas and brackets.
ptrdiff_t EstimateValueCount(const std::string& json) {
    return std::ranges::count_if(json, [](char c) { return c == ',' || c == '[' || c == '{'; });
}

Value ParseObject(const std::string& json) {
    if (EstimateValueCount(json) > maxValueCount)
        throw DataError("there are too many values");
    Value parsed = Json::Parse(json);
    if (!parsed.IsDictionary())
        throw DataError("expected a dictionary, found " + parsed.KindName());
    return parsed;
}

/// Stands for a received text in the log, since answers can contain access tokens.
std::string SizeForLog(const std::string& text) {
    return Format("<{0} bytes>", text.size());
}

} // namespace

void SubscriptionCallback::Describe(Fields<SubscriptionCallback>& fields) {
    fields.Add("uri", &SubscriptionCallback::uri).Add("query", &SubscriptionCallback::query);
}

HttpAnswer AnswerReader::ReadResponse(HttpResponse response) const {
    const std::string body = std::exchange(response.body, {});
    HttpAnswer answer{.response = std::move(response)};
    if (answer.response.outcome != HttpOutcome::Finished || answer.response.status == noContent || body.empty())
        return answer;

    answer.data = ParseRemoteResponse(body);
    answer.isGarbled = answer.data.IsNull();
    if (answer.isGarbled)
        return answer;
    if (!answer.response.HasSuccessStatus())
        answer.hookBatches = ReadMembersNestedInRefusal(answer.data);
    answer.hookBatches.push_back(hooks.ReadMembersForHooks(answer.data));
    return answer;
}

Value AnswerReader::ParseRemoteResponse(const std::string& json) const {
    try {
        return ParseObject(json);
    } catch (const DataError& error) {
        Logging::LogError("{0}: Unable to parse remote response. Received payload: {1}\n{2}\n{3}", logPrefix,
                          SizeForLog(json), error, error.StackTrace());
        return {};
    }
}

std::vector<HookBatch> AnswerReader::ReadMembersNestedInRefusal(const Value& answer) const {
    // If the server refuses a call, its answer can contain members for hooks inside "data" and "metadata".
    std::vector<HookBatch> hookBatches;
    if (const Value& data = answer.Get("data"); data.IsDictionary())
        hookBatches.push_back(hooks.ReadMembersForHooks(data));
    if (const Value& metadata = answer.Get("metadata"); metadata.IsDictionary())
        hookBatches.push_back(hooks.ReadMembersForHooks(metadata, HookKind::Meta));
    return hookBatches;
}

std::optional<SubscriptionFrame> AnswerReader::ReadFrame(const std::string& text) const {
    Value frame;
    try {
        frame = ParseObject(text);
    } catch (const DataError& error) {
        Logging::LogError("{0}: WebSocket Error: cannot parse response\n{1}\n{2}", logPrefix, SizeForLog(text), error);
        return std::nullopt;
    }
    if (!frame.AsDictionary().Contains("type")) {
        Logging::LogError("{0}: WebSocket Error: cannot parse message type\n{1}", logPrefix, SizeForLog(text));
        return std::nullopt;
    }
    const Value& payload = frame.Get("payload");
    if (!payload.IsDictionary()) {
        Logging::LogError("{0}: WebSocket Error: empty payload\n{1}", logPrefix, SizeForLog(text));
        return std::nullopt;
    }

    const auto type = static_cast<SubscriptionDataType>(JsonUtility::GetInt(frame.Get("type")));
    switch (type) {
    case SubscriptionDataType::RESPONSE: return ReadResponsePayload(payload.AsDictionary());
    case SubscriptionDataType::PUSHED: return ReadPushPayload(payload.AsDictionary());
    }
    Logging::LogWarning("{0}: WebSocket Error: unhandled message type [{1}]\n{2}", logPrefix, type, SizeForLog(text));
    return std::nullopt;
}

SubscriptionFrame AnswerReader::ReadResponsePayload(const DictionaryRef& payload) const {
    SubscriptionFrame frame{.type = SubscriptionDataType::RESPONSE};
    if (payload.Contains("id") && payload.Contains("status_code")) {
        frame.id = JsonUtility::GetInt(payload.Get("id"));
        frame.status = JsonUtility::GetInt(payload.Get("status_code"));
    }
    if (const Value& response = payload.Get("response"); response.IsDictionary()) {
        frame.data = response;
        // The caller can choose not to receive the members that have response hooks. These are then removed from
        // `response`, which is the same dictionary as `frame.data`.
        const bool removesProcessedKeys = RemovesProcessedKeys(frame.id);
        frame.hookBatch = hooks.ReadMembersForHooks(response, HookKind::Response, removesProcessedKeys);
        if (response.AsDictionary().Contains("exception"))
            frame.refusalHookBatches = ReadMembersNestedInRefusal(response);
    }
    return frame;
}

SubscriptionFrame AnswerReader::ReadPushPayload(const DictionaryRef& payload) const {
    SubscriptionFrame frame{.type = SubscriptionDataType::PUSHED, .data = payload};
    // These are calls that the client should make. `Take` also removes them from `frame.data`, which is the same
    // dictionary, so the hooks don't get them. If they can't be read, the error is logged, and the hooks still run.
    if (const std::optional<Value> requestedCalls = payload.Entries().Take("callbacks"))
        RunAndLogErrors(/*context=*/nullptr, [&] {
            frame.requestedCalls = FromValue<std::vector<SubscriptionCallback>>(*requestedCalls, "callbacks");
        });
    frame.hookBatch = hooks.ReadMembersForHooks(frame.data);
    return frame;
}

void AnswerReader::SetRemovesProcessedKeys(int requestId, bool removes) {
    const std::lock_guard lock(mutex);
    if (removes)
        requestsRemovingMembers.Add(requestId);
    else
        requestsRemovingMembers.Remove(requestId);
}

bool AnswerReader::RemovesProcessedKeys(int requestId) const {
    const std::lock_guard lock(mutex);
    return requestsRemovingMembers.Contains(requestId);
}

} // namespace Nuvo
