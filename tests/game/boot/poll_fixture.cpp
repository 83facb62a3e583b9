/*
 * Answers the client's traffic from a script and logs it, so that tests can check which polls went
 * out and when. HTTP calls and WebSocket frames both end up in `sentRequests` with their client
 * time, before any answer is given. The Take functions remove what they return from that log, so a
 * request is reported once.
 */
#include "tests/game/boot/poll_fixture.h"

#include "engine/frame/frame_loop.h"
#include "game/boot/pellory_application.h"
#include "game/boot/polls/poll_controller.h"
#include "game/core/stores/time_sync_store.h"
#include "runtime/format.h"
#include "runtime/json.h"

namespace Pellory {

void PollTest::SetUp() {
    RealmTest::SetUp();
    Configure();
    network.onRequest = [this](ScriptedTransfer& transfer) { OnRequest(transfer); };
    network.onFrame = [this](ScriptedSocket& socket, const std::string& text) { OnFrame(socket, text); };
}

void PollTest::Configure(const DictionaryRef& changes) {
    const DictionaryRef config{{"ping_period", 1000}};
    for (const char* name : {"user_city", "world", "clan_realm_state", "shard_realm_state", "story_quests",
                             "competitions", "action_record", "timer_helps", "notices", "chat", "mail"})
        config.Set(Format("{0}_poll_period", name), 1000);
    // The changes come last, so a test can shorten one poll, such as "chat_poll_period" to 10,
    // while the others stay at 1,000.
    for (const auto& [key, value] : changes)
        config.Set(key, value);
    ReceiveConfig(Json::Write(config));
}

void PollTest::OpenSocket() {
    PelloryApplication::Instance().RestartSubscription();
    network.LastSocket().Open();
    RunFrames(3);
}

void PollTest::StartPolling() {
    SceneNode::Create("Polls")->AddComponent<PollController>();
    RunFrames(5);
    TakeRequests();
}

void PollTest::PassTime(double seconds) {
    constexpr double step = 0.05;
    // Repeated subtraction of 0.05 leaves a small rounding error, so the loop stops at half a step
    // and not at zero. For 0.1 seconds it runs two frames, and a tiny remainder doesn't add a
    // third.
    for (double left = seconds; left > step / 2; left -= step) {
        clock.Advance(TimeSpan::FromSeconds(step));
        FrameLoop::RunFrame();
    }
}

void PollTest::OnRequest(ScriptedTransfer& transfer) {
    const std::string path = transfer.request.url.path.substr(1);
    sentRequests.push_back({path, transfer.request.body.value_or(""), TimeSyncStore::CurrentClientTimestamp()});
    // The request is already logged at this point, so the Take functions find it even though the
    // transfer stays open.
    if (unansweredPaths.Contains(path))
        return;
    const DictionaryRef answer = answers.Get(path);
    transfer.Answer(answer, answer.Contains("exception") ? 400 : 200);
}

void PollTest::OnFrame(ScriptedSocket& socket, const std::string& text) {
    const Value frame = Json::Parse(text);
    const std::string path = frame.Get("uri").ToString().substr(1);
    sentRequests.push_back({path, Format("{0} {1}", frame.Get("method").ToString(), Json::Write(frame.Get("query"))),
                            TimeSyncStore::CurrentClientTimestamp()});
    // The payload repeats the id of the frame, which ties the answer to its request. Unlike over
    // HTTP, the status is 200 even for an answer with an "exception".
    const DictionaryRef payload{
        {"id", frame.Get("id")}, {"status_code", 200}, {"response", answers.Get(path, {{"success", true}})}};
    socket.Receive(Json::Write(DictionaryRef{{"type", 1}, {"payload", payload}}));
}

std::vector<PollTest::SentRequest> PollTest::TakeRequests(std::string_view fragment) {
    // An empty fragment is found in every path, so the default argument takes everything.
    const auto matches = [&](const SentRequest& request) { return request.path.find(fragment) != std::string::npos; };
    std::vector<SentRequest> taken;
    std::ranges::copy_if(sentRequests, std::back_inserter(taken), matches);
    std::erase_if(sentRequests, matches);
    return taken;
}

std::vector<std::string> PollTest::TakePaths(std::string_view fragment) {
    std::vector<std::string> paths;
    for (const SentRequest& request : TakeRequests(fragment))
        paths.push_back(request.path);
    return paths;
}

std::vector<std::string> PollTest::TakeContents(std::string_view fragment) {
    std::vector<std::string> contents;
    for (const SentRequest& request : TakeRequests(fragment))
        contents.push_back(request.content);
    return contents;
}

std::vector<int> PollTest::TakeSecondsBetween(std::string_view fragment) {
    const std::vector<SentRequest> requests = TakeRequests(fragment);
    std::vector<int> gaps;
    // The loop starts at the second request, so none or one gives no gaps. Times of 3.02, 13.07
    // and 23.04 give 10 and 10, because rounding absorbs the length of a frame.
    for (size_t i = 1; i < requests.size(); ++i)
        gaps.push_back(static_cast<int>(std::lround(requests[i].time - requests[i - 1].time)));
    return gaps;
}

} // namespace Pellory
