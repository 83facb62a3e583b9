/*
 * Measures typing into the chat dialog and receiving messages while three channels are full.
 * Messages enter through the response hooks of the remote client, and a journey driver taps
 * through the interface. Each benchmark checks the outcome after its last frame.
 */
#include "benchmarks/running_game.h"
#include "game/boot/pellory_application.h"
#include "game/chat/model/chat_store.h"
#include "net/remote_client.h"
#include "tests/journeys/journey_driver.h"

#include <benchmark/benchmark.h>

namespace Pellory {
namespace {

constexpr int historyLength = 100;

/// The chat dialog, opened over the home. Each channel contains as many messages as the client keeps.
class OpenChat {
public:
    // Each round pushes one message to each channel, so 100 rounds use up the ids 1 to 300.
    OpenChat() {
        for (int id = 1; id <= historyLength; ++id) {
            for (const char* channel : {"cross_global_messages", "group_chat", "global_messages"})
                Push(channel);
        }
        player.Tap("Chat");
        player.Tap("City");
    }

    /// Passes a message to the client as if the server had pushed it.
    void Push(const char* channel) {
        const int id = ++lastId;
        // The remainder spreads the messages over twelve senders, 900001 to 900012.
        const DictionaryRef message{
            {"id", id},
            {"user_id", 900001 + id % 12},
            {"username", "[OWL] Hazel"},
            {"message", Format("Who would like some soup? Pot {0} is ready at X:12 Y:34 🥕", id)},
            {"timestamp", id}};
        PelloryApplication::Instance().GetRemoteClient().TriggerResponseHooks(
            DictionaryRef{{channel, ListRef{message}}});
    }

    RunningGame game;
    // The driver lets time pass through the game, so the game is declared first and outlives it.
    JourneyDriver player{[this](double seconds) { game.Play(seconds); }};

private:
    int lastId = 0;
};

void Keystroke(benchmark::State& state) {
    OpenChat chat;
    chat.player.Tap("Message");
    for (auto _ : state) {
        Input::FeedText("a");
        chat.game.RunFrame();
    }
    // This text belongs to the 180 iterations, which type one character each. Change both
    // together.
    if (!chat.player.Sees("20 left"))
        state.SkipWithError("Not every character was typed");
}

void Message(benchmark::State& state) {
    OpenChat chat;
    for (auto _ : state) {
        chat.Push("global_messages");
        chat.game.RunFrame();
    }
    // The 600 pushes must displace older messages, so the count stays at 100.
    if (ChatStore::Instance().globalMessages.idList.Count() != historyLength)
        state.SkipWithError("The history is not full");
}

BENCHMARK(Keystroke)->Name("Chat/Keystroke")->Iterations(180)->Unit(benchmark::kMicrosecond);
BENCHMARK(Message)->Name("Chat/Message")->Iterations(600)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Pellory
