#pragma once

#include "tests/game/realm/realm_fixture.h"

namespace Pellory {

/// A client whose calls and subscriptions are recorded. They are answered at once, except for those in
/// `unansweredPaths`.
class PollTest : public RealmTest {
protected:
    struct SentRequest {
        std::string path;
        /// The body of an HTTP call, or the method and the query of a WebSocket frame.
        std::string content;
        double time;
    };

    void SetUp() override;

    /// Sets the period of most polls to 1,000 seconds, and then applies the settings in `changes`.
    void Configure(const DictionaryRef& changes = {});
    void OpenSocket();
    /// Starts the poll controller. Then forgets all requests that were recorded so far, including the controller's
    /// first polls.
    void StartPolling();
    /// Lets this many seconds pass in short frames, so that the client makes each poll on time.
    void PassTime(double seconds);

    /// This and the next two functions return what was sent to the paths that contain `fragment`. Then they forget
    /// these requests.
    std::vector<SentRequest> TakeRequests(std::string_view fragment = {});
    std::vector<std::string> TakePaths(std::string_view fragment = {});
    std::vector<std::string> TakeContents(std::string_view fragment);
    /// Returns the seconds between the requests whose path contains `fragment`, rounded. Then forgets these requests.
    std::vector<int> TakeSecondsBetween(std::string_view fragment);

    /// Maps the path of a request to its answer. For other paths, answers over HTTP are empty, and answers over the
    /// WebSocket report a success.
    Dictionary<std::string, DictionaryRef> answers;
    /// The paths of calls that aren't answered. A test can answer these calls with `TakeCall`.
    HashSet<std::string> unansweredPaths;

private:
    void OnRequest(ScriptedTransfer& transfer);
    void OnFrame(ScriptedSocket& socket, const std::string& text);

    std::vector<SentRequest> sentRequests;
};

} // namespace Pellory
