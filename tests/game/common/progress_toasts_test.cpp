/*
 * Checks which toasts are made when game data changes or time passes. A test may send data first;
 * it then calls StartRecording, which diverts the chosen toast types to a recorder and starts the
 * producers, and after that it sends more data or lets seconds go by. Data sent before
 * StartRecording is the starting state, and no toast is expected for it alone. TakeMessages
 * empties the list it returns, so an expectation covers just the toasts made since the one before
 * it.
 */
#include "game/common/pellory_view_constants.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "tests/game/heroes/hero_fixture.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;

class ProgressToastsTest : public HeroTest {
protected:
    void StartRecording(std::initializer_list<ToastType> types) {
        const auto record = [this](const PelloryToastManager::Toast& toast) {
            messages.push_back(toast.args.Get("message").AsText());
            lastView = toast.args.Get("present_view_params");
            isOutdated = toast.isOutdated;
            return true;
        };
        for (const ToastType type : types)
            PelloryToastManager::Instance().DisableToastType(type, record);
        // The producers start last, so that even a toast made while they start would reach the
        // recorder.
        PelloryToastManager::Instance().StartProducers();
    }

    std::vector<std::string> TakeMessages() { return std::exchange(messages, {}); }

    // The land ID is also the key of the record, so a second call with the same ID changes the
    // running timer, while another ID adds a timer beside it.
    void ReceiveConstruction(int landId, int seconds) {
        const DictionaryRef construction{{"land_id", landId},
                                         {"level_regen_unit_id", landId},
                                         {"level", 2},
                                         {"start_date", Now()},
                                         {"completion_date", Now() + seconds}};
        Receive(DictionaryRef{{"constructions", DictionaryRef{{std::to_string(landId), construction}}}});
    }

    // This and isOutdated are overwritten by each recorded toast, so they describe the latest one.
    // There is nothing to call in isOutdated until a toast has been recorded.
    Value lastView;
    Callback<bool()> isOutdated;

private:
    std::vector<std::string> messages;
};

TEST_F(ProgressToastsTest, ATimerThatBeganOrChangedIsAnnouncedOnceWhenItIsReady) {
    // Land 2 is already being upgraded when recording starts. Its timer also ends after 1000
    // seconds, but no toast is expected for it.
    ReceiveConstruction(2, 1000);
    StartRecording({ToastType::ConstructionComplete, ToastType::ResearchComplete});
    ReceiveConstruction(1, 5000);
    // The timer of land 1 drops from 5000 to 1000 seconds. A producer that kept the first time
    // would still be silent at the check after 1002 seconds.
    ReceiveConstruction(1, 1000);
    ReceiveConstruction(11, 1000);
    // Land 11 is cancelled before its time is up, so it must not be announced with land 1.
    Receive(R"({"constructions": {"11": null}})");
    Receive(DictionaryRef{
        {"research",
         DictionaryRef{{"research_id", 101}, {"level", 3}, {"start_date", Now()}, {"completion_date", Now() + 3000}}}});
    EXPECT_THAT(TakeMessages(), IsEmpty());

    // This passes the 1000 seconds of land 1 but not the 3000 of the research, which end during
    // the second run, at 1002 + 2000 = 3002.
    RunSeconds(1002);
    EXPECT_THAT(TakeMessages(), ElementsAre("Tap here to finish upgrading your Living Room to level 2"));
    const ViewLayerPair& popup = PelloryViewConstants::Instance().viewRoomUpgradePopup;
    EXPECT_EQ(lastView, Value(ListRef{popup.viewAddress, popup.layerName, 1}));
    RunSeconds(2000);
    EXPECT_THAT(TakeMessages(), ElementsAre(EndsWith(" level 3 is ready to complete!")));
}

TEST_F(ProgressToastsTest, AKnownHeroIsAnnouncedAsSheLevelsMovesHealsAndIsPromoted) {
    using enum ToastType;
    StartRecording({HeroLeveledUp, HeroEvicted, HeroMovedIn, HeroSwappedRoom, HeroHealingComplete, HeroTieredUp});
    // Level 4 only sets the starting point, and timers that begin or get shorter finish nothing,
    // so these four messages give no toast.
    Receive(Having(mabel, {{"level", 4}}));
    Receive(Healing(mabel, 600));
    Receive(Healing(mabel, 500));
    Receive(DictionaryRef{{"hero_tier_timer", Timer(mabel, 2, 600)}});
    EXPECT_THAT(TakeMessages(), IsEmpty());

    // This record changes both level and room and gives two toasts, while the next two give one
    // each. A null post_id means that she moved out.
    Receive(Having(mabel, {{"level", 6}, {"post_id", 12}, {"row_version", 1}}));
    Receive(Having(mabel, {{"level", 6}, {"post_id", nullptr}, {"row_version", 2}}));
    Receive(Having(mabel, {{"level", 6}, {"row_version", 3}}));
    EXPECT_THAT(TakeMessages(), ElementsAre("Mabel upgraded to level 6", "Mabel swapped rooms.", "Mabel moved out.",
                                            "Mabel moved in."));

    Receive(R"({"hero_healing_timers": {"1": null}})");
    // The new tier arrives before its timer is removed, and the two messages together must give
    // one promotion toast.
    Receive(Having(mabel, {{"level", 6}, {"hero_tier", 2}, {"row_version", 4}}));
    Receive(R"({"hero_tier_timer": null})");
    EXPECT_THAT(TakeMessages(), ElementsAre(EndsWith(" is fully recovered."), EndsWith(" promoted to tier 2")));
}

TEST_F(ProgressToastsTest, AnOwnedPieceIsAnnouncedAsItRises) {
    const auto receive = [&](int id, int level, int tier) {
        const DictionaryRef piece{{"instance_id", id},     {"equipment_id", 1001}, {"a_progression", level},
                                  {"b_progression", tier}, {"c_progression", 1},   {"active", true}};
        Receive(DictionaryRef{{"user_equipment_instances", DictionaryRef{{std::to_string(id), piece}}}});
    };
    StartRecording({ToastType::FurnitureLeveledUp, ToastType::FurnitureTieredUp});
    // The first record only makes the piece known. The second raises level and tier, with a toast
    // for each. The third lowers both, which must stay silent.
    receive(1, 4, 1);
    receive(1, 6, 2);
    receive(1, 5, 1);
    EXPECT_THAT(TakeMessages(), ElementsAre("Sagging Sofa upgraded to level 6.", "Sagging Sofa upgraded to tier 2."));
}

TEST_F(ProgressToastsTest, OnlyTaskStagesAndTheirQuestsAreAnnouncedAndEachOnce) {
    // Stage instance 10 already has the amount 2 that makes instance 11, of the same stage 201,
    // ready later on. It had that before recording started, so it is not announced.
    Receive(R"({"story_quests": {
        "instances": {"1": {"instance_id": 1, "quest_id": 2, "stage_instance_id": 11},
                      "2": {"instance_id": 2, "quest_id": 1, "stage_instance_id": 12}},
        "stage_instances": {"10": {"instance_id": 10, "stage_id": 201}, "11": {"instance_id": 11, "stage_id": 201},
                            "12": {"instance_id": 12, "stage_id": 103}, "13": {"instance_id": 13, "stage_id": 102}},
        "stage_instance_progressions": {"10": {"2011": {"amount": 2}}}}})");
    StartRecording({ToastType::StoryQuestComplete, ToastType::StoryQuestStageReadyToComplete});

    Receive(R"({"story_quests": {"stage_instance_progressions": {"11": {"2011": {"amount": 2}}}}})");
    Receive(R"({"story_quests": {"stage_instance_progressions": {"11": {"2011": {"amount": 3, "row_version": 1}}}}})");
    EXPECT_THAT(TakeMessages(), ElementsAre("Today's First Chore is ready to collect!"));

    // This stage becomes ready through the level of a building, without any progression record of
    // its own.
    Receive(R"({"user_lands": {"1": {"land_id": 1, "state": 600, "building_id": 1, "building_level": 2}}})");
    EXPECT_THAT(TakeMessages(), ElementsAre("Room to Dance is ready to collect!"));

    // Both quests end in one message, yet a single toast is expected, because only quests with
    // task stages are announced.
    Receive(R"({"story_quests": {"instances": {
        "1": {"instance_id": 1, "quest_id": 2, "stage_instance_id": 11, "result": 2, "end_date": 5},
        "2": {"instance_id": 2, "quest_id": 1, "stage_instance_id": 12, "result": 2, "end_date": 5}}}})");
    EXPECT_THAT(TakeMessages(), ElementsAre(EndsWith(" complete")));
}

TEST_F(ProgressToastsTest, EachLevelOfARoomIsAnnounced) {
    StartRecording({ToastType::ConstructionComplete});
    for (const int seconds : {60, 90}) {
        // Both rounds use land 1 and level 2. The null at the end of a round removes the
        // construction, so the next one counts as new and is announced again.
        ReceiveConstruction(1, seconds);
        RunSeconds(seconds + 2);
        EXPECT_FALSE(isOutdated());
        Receive(R"({"constructions": {"1": null}})");
        EXPECT_TRUE(isOutdated());
        EXPECT_THAT(TakeMessages(), testing::SizeIs(1));
    }
}

} // namespace
} // namespace Pellory
