#pragma once

#include "engine/scene/scene_node.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "tests/game/harness/game_fixture.h"

#include <gmock/gmock.h>

namespace Pellory {

using testing::ElementsAre;
using testing::IsEmpty;

/// Tests begin with groups, allies and gifts unfolded. `StartToasts` makes the test record the toasts of one type
/// instead of showing them.
class SocialTest : public GameTest {
protected:
    static constexpr int leader = 1;
    static constexpr int member = 3;
    static constexpr int applicant = 4;

    void SetUp() override {
        GameTest::SetUp();
        ReceiveConfig(R"({"unfolding_overrides": {"GROUP": 1, "ALLY": 1, "GIFTING": 1},
                          "notices_backup_poll_delay": 5, "notices_periodic_backup_poll_period": 300})");
    }

    void Join(int groupId, int role) {
        Receive({{"group_info", DictionaryRef{{"group_id", groupId}, {"group_tag", "OWL"}, {"role", role}}}});
    }

    void Leave() { Receive(R"({"group_info": null})"); }

    template <class Source>
    Handle<Source> StartBadge() {
        const Handle<Source> source = SceneNode::Create("Badge")->AddComponent<Source>();
        source->StartObserving();
        return source;
    }

    void StartToasts(ToastType type) {
        const auto record = [this](const PelloryToastManager::Toast& toast) {
            toasts.push_back(toast.args);
            isOutdated = toast.isOutdated;
            return true;
        };
        PelloryToastManager::Instance().DisableToastType(type, record);
        PelloryToastManager::Instance().StartProducers();
    }

    /// Returns one argument of each toast since the last call. By default, this is the message.
    std::vector<std::string> TakeToasts(std::string_view key = "message") {
        std::vector<std::string> texts;
        for (const DictionaryRef& args : std::exchange(toasts, {}))
            texts.push_back(args.Get(key).ToString());
        return texts;
    }

    std::vector<DictionaryRef> toasts;
    /// The callback that belongs to the latest toast. It returns true if the toast is outdated and needn't be shown any
    /// more.
    Callback<bool()> isOutdated;
};

} // namespace Pellory
