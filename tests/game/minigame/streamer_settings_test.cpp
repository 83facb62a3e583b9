/*
 * Exercises the settings that hold a mini-game's levels: joining shipped levels with those saved
 * in PreferenceStore, reading and writing levels as JSON, and reporting finished runs to the
 * server. In the persistence tests Initialize brings in the saved levels, AddLevel extends the
 * list and Save writes the additions back. A fresh StreamerSettings there acts as a restart,
 * because the preferences outlive it.
 */
#include "game/core/stores/preference_store.h"
#include "game/minigame/model/streamer_settings.h"
#include "runtime/fields.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {
namespace {

using namespace Streamer;
using testing::ElementsAre;
using testing::HasSubstr;

constexpr const char* countCall = "game/item/purchase_items_with_points/";

class StreamerSettingsTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // A level that lacks one of these kinds is given it, which is why tests below expect three
        // items.
        for (const ItemType type : {ItemType::JOY, ItemType::BOMB, ItemType::STAR}) {
            settings->defaultItems.push_back(New<Item>());
            settings->defaultItems.back()->type = type;
            settings->defaultItems.back()->points = 5;
        }
    }

    static Ref<Level> NewLevel(int points) {
        const Ref<Level> level = New<Level>();
        level->targetPoints = points;
        level->completeCounterUnitId = 801;
        level->winStateCounterUnitId = 802;
        return level;
    }

    std::vector<int> Targets() const {
        std::vector<int> targets;
        for (const Ref<Level>& level : settings->levels)
            targets.push_back(level->targetPoints);
        return targets;
    }

    Ref<StreamerSettings> settings = New<StreamerSettings>();
};

TEST_F(StreamerSettingsTest, LevelsThatWereMadeHereAreSavedAndAppendedOnce) {
    settings->levels = {NewLevel(10)};
    settings->Initialize();
    settings->AddLevel(NewLevel(20));
    settings->Save();
    // Level 20 is now both in memory and in the preferences, and a second Initialize must not
    // append it again.
    settings->Initialize();
    EXPECT_THAT(Targets(), ElementsAre(10, 20));
    EXPECT_TRUE(settings->IsShipped(0) && !settings->IsShipped(1));
    EXPECT_EQ(settings->levels[1]->items.size(), 3u);

    settings = New<StreamerSettings>();
    // Saved levels follow the shipped list even when that list has changed. The earlier shipped
    // level 10 was not saved, so it does not return.
    settings->levels = {NewLevel(11), NewLevel(12)};
    settings->Initialize();
    EXPECT_THAT(Targets(), ElementsAre(11, 12, 20));
}

TEST_F(StreamerSettingsTest, WhatCannotBeReadCostsNoOtherLevelAndIsSavedAgain) {
    const auto saved = [] { return PreferenceStore::Instance().MiniGameData()->At("STREAMER"); };
    // The items of the first entry are not a list, so it yields no level, but its JSON is kept and
    // written back by the next save.
    PreferenceStore::Instance().SetMiniGameData({{"STREAMER", R"([{"items": "odd"}, {"targetPoints": 20}])"}});
    settings->Initialize();
    EXPECT_THAT(Targets(), ElementsAre(20));
    settings->AddLevel(NewLevel(30));
    settings->Save();
    EXPECT_THAT(saved(), HasSubstr(R"({"items":"odd"})"));

    // Here the text as a whole cannot be parsed. The save still carries it along, in a form from
    // which level 40 can be read afterwards.
    PreferenceStore::Instance().SetMiniGameData({{"STREAMER", "[{broken"}});
    settings = New<StreamerSettings>();
    settings->Initialize();
    settings->AddLevel(NewLevel(40));
    settings->Save();
    EXPECT_THAT(saved(), HasSubstr("[{broken"));
    settings = New<StreamerSettings>();
    settings->Initialize();
    EXPECT_THAT(Targets(), ElementsAre(40));
    EXPECT_FALSE(log.TakeErrors().empty());
}

TEST_F(StreamerSettingsTest, ALevelKeepsAllThatItsTextCanSay) {
    const char* text =
        R"({"availableStoryQuestStage":3,"winStateCounterUnitId":0,"completeCounterUnitId":0,"tutorial":{"OnTriggered":null,)"
        R"("triggers":[{"type":2,"delay":4,"kind":"FirstSpawn"},{"delay":1.5}]},"durationInSeconds":30.5,"targetPoints":90,)"
        R"("items":[{"type":200,"size":{"x":80,"y":90},"points":-5,"pointsColor":{"r":1,"g":0,"b":0,"a":1}},null],)"
        R"("scheduledItems":[{"type":200,"delayTimeline":null,"verticalTargetType":1}],)"
        R"("requiredItems":[{"type":200,"count":4,"bonusItem":null}],"unknown":1})";
    const Ref<Level> level = StreamerSettings::ReadLevel(text);
    // The scheduled and required items name type 200 and end up pointing to the level's own item
    // of that type, with the null bonusItem created on the way. The null item is dropped, and the
    // missing default kinds bring the total to three.
    settings->AddLevel(level);
    ASSERT_EQ(level->tutorial->triggers.size(), 2u);
    EXPECT_EQ(level->tutorial->triggers[0]->StoryType(), TutorialStoryType::FIRST_SPAWN_SPECIAL);
    EXPECT_EQ(level->tutorial->triggers[1]->StoryType(), std::nullopt) << "a trigger without a kind";
    EXPECT_EQ(level->scheduledItems[0]->item, level->items[0]);
    EXPECT_EQ(level->requiredItems[0]->bonusItem->item, level->items[0]);
    EXPECT_EQ(level->items[0]->points, -5);
    EXPECT_EQ(level->items.size(), 3u) << "one of each default kind";

    const std::string written = StreamerSettings::WriteLevel(*level);
    // Compares written text with written text, because the input lacks fields that are filled in
    // later, such as verticalTargetRange.
    EXPECT_EQ(StreamerSettings::WriteLevel(*StreamerSettings::ReadLevel(written)), written);
    EXPECT_THAT(written, HasSubstr(R"("verticalTargetRange":{"x":1.0,"y":1.0})"));
    // The last of these is valid JSON, but its number exceeds a 32-bit int and must throw rather
    // than wrap.
    for (const char* other : {"", "[]", "5", R"({"items": "none"})", R"({"targetPoints": 99999999999})"})
        EXPECT_THROW(StreamerSettings::ReadLevel(other), DataError) << other;

    // The copy has its own items, so setting 7 does not reach the original. The tutorial and the
    // story stage are not carried over.
    const Ref<Level> copy = level->CreateCopy();
    copy->items[0]->points = copy->requiredItems[0]->bonusItem->totalItems = 7;
    EXPECT_EQ(level->items[0]->points, -5);
    EXPECT_EQ(level->requiredItems[0]->bonusItem->totalItems, 0);
    EXPECT_TRUE(copy->tutorial->triggers.empty() && copy->availableStoryQuestStage == 0);
}

TEST_F(StreamerSettingsTest, ARunIsCountedAndThenAnnouncedEvenIfTheServerRefuses) {
    settings->levels = {NewLevel(10), NewLevel(20)};
    Receive(R"({"user_items": {"802": {"counter_unit_id": 802, "count": 1}}})");
    EXPECT_TRUE(settings->IsCompleted(0));
    // Both levels share counter 802, and its count of 1 completes just the first. Indexes outside
    // the list are not completed.
    EXPECT_FALSE(settings->IsCompleted(1) || settings->IsCompleted(-1) || settings->IsCompleted(2));

    int won = 0, failed = 0;
    settings->OnLevelWon.Add({settings.Get(), [&] { ++won; }});
    settings->OnLevelFailed.Add({settings.Get(), [&] { ++failed; }});
    settings->CompleteLevel(false, 1);
    TakeCall(countCall).Answer();
    EXPECT_EQ(failed, 1);
    bool isCounted = false;
    settings->CompleteLevel(true, 1, [&] { isCounted = true; });
    TakeCall(countCall).Refuse("No");
    // A win makes two calls where a loss makes one. Refusing the first does not stop the second,
    // and the win is announced once that is answered.
    const SentCall win = TakeCall(countCall);
    EXPECT_EQ(win.Field("item_id"), "802");
    EXPECT_FALSE(won > 0 || isCounted);
    win.Answer();
    EXPECT_TRUE(won == 1 && isCounted);

    // A level without counters and an index beyond the list are both announced at once, which adds
    // one win and one loss.
    settings->levels[0] = New<Level>();
    settings->CompleteLevel(true, 0);
    settings->CompleteLevel(false, 5);
    EXPECT_EQ(won + failed, 4) << "without counters there is nothing to wait for";
}

} // namespace
} // namespace Pellory
