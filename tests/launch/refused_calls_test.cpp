#include "game/realm/model/realm_store.h"
#include "runtime/text.h"
#include "tests/launch/city_fixture.h"
#include "ui/views/view_manager.h"

#include <gmock/gmock.h>

#include <set>

namespace Pellory {
namespace {

constexpr int hazel = 900001, greenThumbs = 2;

class RefusedCallsLaunch : public CityLaunchTest {
protected:
    struct Screen {
        ViewLayerPair view;
        ListRef arguments{};
    };

    void Open(const Screen& screen) { ViewManager::Instance().PresentView(screen.view, screen.arguments); }
    void Close() {
        ViewManager::Instance().DismissAllNavigableViews();
        player.Settle();
    }

    /// Returns the texts on the screen without digits and without times such as "5 min ago", because these change.
    static std::vector<std::string> ShownWords() {
        std::vector<std::string> words = JourneyDriver::ShownTexts();
        std::erase_if(words, [](const std::string& text) { return Contains(text, " ago"); });
        for (std::string& text : words)
            std::erase_if(text, [](char c) { return c >= '0' && c <= '9'; });
        return words;
    }

    /// Opens the screen, and returns the paths of the calls with which it fetches its data.
    std::set<std::string> CallsOf(const Screen& screen) {
        const auto before = std::ssize(server.Requests());
        Open(screen);
        Play(3);
        std::set<std::string> paths;
        const std::vector<LocalServer::Request> requests = server.Requests();
        for (auto request = requests.begin() + before; request != requests.end(); ++request) {
            if (request->method == "POST" && (Contains(request->path, "/get_") || Contains(request->path, "/search_")))
                paths.insert(request->path);
        }
        return paths;
    }
};

TEST_F(RefusedCallsLaunch, WhatAScreenIsRefusedForAWhileFillsItAfterwardsWithoutABox) {
    StartNewGame({.livingRoom = 3, .crew = 1});
    server.Perform(hazel, "game/world/send_user_reusable_march",
                   MarchTo(*RealmStore::Instance().UserCitySite(), Intent::DEFENSIVE_REINFORCE, 2));
    server.Perform(hazel, "game/gift/send_gift_request/",
                   {{"to_user_id", 1}, {"reward_type", 3}, {"reward_id", 101}, {"amount", 1}, {"message", "Hi!"}});
    Skip(300);
    Play(10);
    for (const Screen& screen :
         {Screen{{"Realm/SecurityDialog", "dialog"}}, Screen{{"Social/AllyDialog", "dialog"}},
          Screen{{"Social/GiftInboxDialog", "dialog"}}, Screen{{"Hud/ProfileMiniPopup", "sub_dialog"}, {hazel}},
          Screen{{"Social/GroupInfoDialog", "dialog"}, {greenThumbs}}}) {
        std::set<std::string> paths = CallsOf(screen);
        const std::vector<std::string> complete = ShownWords();
        Close();
        EXPECT_FALSE(paths.empty()) << screen.view.viewAddress;
        // In the loop below, the server refuses each of these calls, and no error message may appear. This call must
        // not be refused: without a crew to show, the view displays a message and closes.
        paths.erase("game/group/get_group/");
        for (const std::string& path : paths) {
            SCOPED_TRACE(path);
            server.Inject(path, LocalServer::Fault::Refuse("Not now"), LocalServer::Server::always);
            Open(screen);
            Play(31);
            EXPECT_FALSE(player.Sees("Okay")) << "a box is for what the player does";
            server.ClearFaults();
            Play(12);
            EXPECT_THAT(ShownWords(), testing::IsSupersetOf(complete));
            Close();
        }
    }
    log.TakeErrors();
}

} // namespace
} // namespace Pellory
