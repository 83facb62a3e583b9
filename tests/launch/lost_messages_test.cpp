#include "engine/frame/frame_loop.h"
#include "game/boot/pellory_application.h"
#include "game/chat/model/chat_api.h"
#include "game/chat/model/chat_store.h"
#include "game/chat/model/mail_store.h"
#include "game/chat/model/private_chat_api.h"
#include "game/chat/model/private_chat_store.h"
#include "game/chat/records/chat_message.h"
#include "game/common/timers/timer_api.h"
#include "game/common/timers/timer_store.h"
#include "localserver/chat/mail.h"
#include "localserver/core/player.h"
#include "localserver/core/state.h"
#include "localserver/timers/timer.h"
#include "net/remote_client.h"
#include "tests/launch/launch_fixture.h"
#include "ui/views/view_manager.h"

#include <gmock/gmock.h>

#include <span>

namespace Pellory {
namespace {

using LocalServer::Fault;

constexpr int anna = 1, hazel = 900001, willow = 900002, crew = 1;
/// The calls that get lost in these tests. The first four send messages.
constexpr const char* paths[] = {"game/message/v2/send_global_message/",
                                 "game/message/v2/send_cross_global_chat/",
                                 "game/message/v2/send_group_chat/",
                                 "game/private_message/send_private_message/",
                                 "game/poll/chat/",
                                 "game/poll/mail/",
                                 "game/private_message/get_inbox/",
                                 "game/private_message/get_messages/",
                                 "game/timer/get_timer_help_requests/"};
constexpr std::span sendingPaths(paths, 4);

using Texts = std::vector<std::string>;

/// Tests of messages that get lost. Anna, who is the player, and Hazel write to each other, and in every chat. Willow
/// asks her crew for help.
class LostMessagesLaunch : public LaunchTest {
protected:
    void Begin() {
        StartNewGame({.livingRoom = 2, .crew = crew});
        for (const auto& [from, to] : {std::pair(anna, hazel), {hazel, anna}})
            server.Perform(from, "game/relationship/add_relationship/", {{"other_user_id", to}});
        server.Perform(willow, "game/city/start_building_construction/",
                       {{"land_id", 2}, {"building_id", 2}, {"building_level", 3}, {"use_points", true}});
        // The construction must not end during the test, because nobody can help with a finished one.
        server.ChangePlayer(R"({"constructions": {"2": {"completion_date": 4000000000}}})", willow);
        OpenConversation();
    }

    static void OpenConversation() {
        ViewManager::Instance().PresentView("Social/PrivateChatDialog", "dialog", {hazel});
    }

    static void Say(const std::string& text) {
        ChatAPI::SendGlobalMessage(text, {}, {}, false);
        ChatAPI::SendCrossGlobalChat(text, {}, {}, false);
        ChatAPI::SendGroupChat(crew, text, false, {}, {}, false);
        PrivateChatAPI::SendPrivateMessage(hazel, text, {}, {}, false);
    }

    void HearFromHazel(const std::string& text) {
        for (const char* path : sendingPaths)
            server.Perform(hazel, path, {{"message", text}, {"group_id", crew}, {"to_user_id", anna}});
        server.WithState([&](LocalServer::State& state) { LocalServer::SendMail({state, anna}, "Hazel", text, text); });
    }

    void AskForHelp() {
        server.Perform(willow, "game/timer/request_timer_helps/", {{"timer_type", 1}, {"scope_id", 2}});
    }

    void WithdrawHelpRequest() {
        server.WithState([](LocalServer::State& state) {
            LocalServer::Timer({state, willow}, LocalServer::TimerType::Construction, 2).WithdrawHelpRequest();
        });
        TimerAPI::GetTimerHelpRequests();
        Await([] { return TimerStore::Instance().groupHelpRequests.IsEmpty(); });
    }

    /// Returns what the server has saved: one list of texts for each chat, one for the conversation with Hazel, and a
    /// list of the ids of the mails.
    std::vector<Texts> Said() {
        std::vector<Texts> said;
        server.WithState([&](LocalServer::State& state) {
            const auto add = [&](const Value& messages, const char* key) {
                Texts& texts = said.emplace_back();
                for (const Value& message : messages.AsOrDefault<ListRef>())
                    texts.push_back(message.Get(key).ToString());
            };
            add(state.Document("chats", "city-1").Get("global_messages"), "message");
            add(state.Document("chats", "cross_global_messages").Get("cross_global_messages"), "message");
            add(state.Document("chats", "crew-1").Get("group_chat"), "message");
            add(state.Document("conversations", Format("{0}-{1}", anna, hazel)).Get("messages"), "message");
            add(state.Document("players", "1").Get("mails"), "id");
        });
        return said;
    }

    static std::vector<Texts> Shown() {
        std::vector<Texts> shown;
        const ChatStore& chat = ChatStore::Instance();
        for (const ChatChannel* channel : {&chat.globalMessages, &chat.crossGlobalMessages, &chat.groupChats}) {
            Texts& texts = shown.emplace_back();
            for (const Ref<ChatMessage>& message : channel->Messages())
                texts.push_back(message->message);
        }
        const PrivateChatStore& conversations = PrivateChatStore::Instance();
        Texts& conversation = shown.emplace_back();
        if (const auto ids = conversations.privateMessageIdListByUser.Get(hazel)) {
            for (const int id : *ids)
                conversation.push_back(conversations.privateMessagesByUser.At(hazel).At(id)->message);
        }
        Texts& mails = shown.emplace_back();
        for (const int id : MailStore::Instance().mails.Keys())
            mails.push_back(ToText(id));
        std::ranges::sort(mails, {}, [](const std::string& id) { return std::stoi(id); });
        return shown;
    }

    /// Returns how often the server has saved this text, separately for each chat.
    std::vector<int> TimesSaid(const std::string& text) {
        std::vector<int> times;
        for (const Texts& texts : Said())
            times.push_back(static_cast<int>(std::ranges::count(texts, text)));
        times.resize(sendingPaths.size());
        return times;
    }

    /// Causes four failures, one after the other: a lost WebSocket, lost calls, lost answers, and a server that only
    /// answers with errors. During each failure, the player and Hazel write messages, which must arrive exactly once.
    /// `pass` runs after they have written, and can pause or restart the game. If `isAllSaid` is false, the player's
    /// own messages may get lost.
    void LoseEachWay(const std::function<void(const std::string&)>& pass, bool isAllSaid = true) {
        // After this many failures, the client doesn't repeat an ordinary call any more.
        constexpr int times = 4;
        const std::pair<std::string, std::optional<Fault>> losses[] = {
            {"the socket", {}},
            {"the calls", Fault::Drop()},
            {"their answers", Fault::DropInBody()},
            {"the server", Fault::Answer(503, "<html>Back soon")},
        };
        const std::vector<int> once(sendingPaths.size(), 1);
        Begin();
        for (const auto& [text, fault] : losses) {
            SCOPED_TRACE(text);
            for (const char* path : paths) {
                if (fault)
                    server.Inject(path, *fault, times);
            }
            server.DropSockets();
            HearFromHazel("Without " + text);
            Say("I lost " + text);
            HearFromHazel("You lost " + text);
            AskForHelp();
            pass(text);
            Await([&] { return !isAllSaid || TimesSaid("I lost " + text) == once; });
            Await([&] { return Shown() == Said(); });
            EXPECT_THAT(TimesSaid("I lost " + text), testing::Each(testing::Le(1)));
            EXPECT_EQ(TimesSaid("Without " + text), once);
            EXPECT_EQ(TimesSaid("You lost " + text), once);
            Await([] { return TimerStore::Instance().groupHelpRequests.Count() == 1; });
            WithdrawHelpRequest();
            Await([] { return PelloryApplication::Instance().GetRemoteClient().IsSubscribing(); });
        }
        log.TakeErrors();
    }
};

TEST_F(LostMessagesLaunch, ArriveOnceAndInTheirPlaceWhateverIsLostWhilePlaying) {
    LoseEachWay([](const std::string&) {});
}

TEST_F(LostMessagesLaunch, ArriveOnceAndInTheirPlaceWhateverIsLostDuringAPause) {
    LoseEachWay([&](const std::string& text) {
        FrameLoop::SetPaused(true);
        EXPECT_TRUE(RunUntil([&] { return server.CountSockets() == 0; }));
        HearFromHazel("Are you there, " + text);
        Skip(300);
        FrameLoop::SetPaused(false);
    });
}

TEST_F(LostMessagesLaunch, ArriveOnceAndInTheirPlaceWhateverIsLostBeforeARestart) {
    // Messages of the player may get lost, because the client doesn't repeat them after a restart. The player can see
    // which of them are missing.
    constexpr bool isAllSaid = false;
    LoseEachWay(
        [&](const std::string&) {
            Play(1);
            Quit();
            server.ClearFaults();
            Launch();
            AwaitGame();
            OpenConversation();
        },
        isAllSaid);
}

TEST_F(LostMessagesLaunch, NoLongerCountOnceReadThoughNoAnswerSaysSo) {
    Begin();
    Await([] { return PrivateChatStore::Instance().users.Contains(hazel); });
    player.PressBack();
    server.Perform(hazel, "game/private_message/send_private_message/", {{"message", "Hello!"}, {"to_user_id", anna}});
    Await([] { return PrivateChatStore::Instance().totalUnreadCount == 1; });
    Play(1);
    server.Inject("game/private_message/get_messages/", Fault::DropInBody());
    server.Inject("game/private_message/get_inbox/", Fault::Refuse("Busy"));
    OpenConversation();
    Await([&] { return server.Saved("private_message_unread_count") == Value(0); });
    player.PressBack();
    Await([] {
        const PrivateChatStore& store = PrivateChatStore::Instance();
        return store.totalUnreadCount == 0 && store.unreadCountsByUser.Get(hazel) == 0;
    });
    log.TakeErrors();
}

} // namespace
} // namespace Pellory
