#pragma once

#include "tests/game/realm/realm_fixture.h"

namespace Pellory {

/// A client whose calls and subscriptions are answered at once, and written down.
class PollTest : public RealmTest {
protected:
    struct Sent {
        std::string path;
        /// A form, or a frame's method and query.
        std::string content;
        double time;
    };

    void SetUp() override;

    /// Every period is 1,000 seconds unless `changes` say otherwise.
    void Configure(const ValueDictionary& changes = {});
    void OpenSocket();
    /// Starts the poll controller, and forgets its first polls.
    void StartPolling();
    /// In short frames, so that waits end when they are due.
    void Pass(double seconds);

    /// What was sent to the paths that contain `fragment`. These forget it.
    std::vector<Sent> Take(std::string_view fragment = {});
    std::vector<std::string> TakePaths(std::string_view fragment = {});
    std::vector<std::string> TakeContents(std::string_view fragment);
    /// The whole seconds from each request to the next.
    std::vector<int> TakeGaps(std::string_view fragment);

    /// By path. Others get an empty answer, or on the socket a success.
    Dictionary<std::string, ValueDictionary> answers;
    /// Left for `TakeCall`.
    HashSet<std::string> unanswered;

private:
    void OnRequest(ScriptedTransfer& transfer);
    void OnFrame(ScriptedSocket& socket, const std::string& text);

    std::vector<Sent> sent;
};

} // namespace Pellory
