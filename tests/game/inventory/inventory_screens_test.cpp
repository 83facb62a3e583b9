#include "game/common/pellory_view_constants.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/inventory/model/inventory_service.h"
#include "game/inventory/ui/contextual_inventory_view_populator.h"
#include "game/inventory/ui/inventory_cheat_provider.h"
#include "game/inventory/ui/inventory_widget_data_factory.h"
#include "game/inventory/ui/ui_inventory_service.h"
#include "tests/game/harness/answers.h"
#include "tests/game/inventory/inventory_fixture.h"
#include "tests/journeys/journey_fixture.h"
#include "ui/widgets/widget_model.h"

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr const char* costDetail = "Common/CostDetailPopup";
constexpr const char* contextual = "Inventory/ContextualInventoryPopup";
constexpr const char* usePicker = "Inventory/UseMultiplePopup";
constexpr const char* buyPicker = "Inventory/BuyMultiplePopup";
constexpr const char* purchasePath = "game/item/purchase_items_with_points/";
constexpr const char* resourceTokensPath = "game/resource/use_resource_tokens/";
constexpr const char* researchTokensPath = "game/requirement/speedup_research_with_tokens/";

constexpr int minuteToken = 101;
constexpr int fiveMinuteToken = 102;
constexpr int purseOfCoins = 201;
constexpr int studyHabits = 301;

class InventoryScreens : public WithPossessions<JourneyTest> {
protected:
    InventoryScreens() { WriteData("views/energy.xml", "<Popup><EnergyGauge/><EnergyCountdown/></Popup>"); }

    void ReceiveResearch(int seconds) { Receive(Answers::Research(studyHabits, seconds, 100)); }

    void OpenInventory() { Present({"Inventory/InventoryDialog", "dialog"}); }

    void OpenStorageForCoins(int64_t required) {
        UIInventoryService::PresentContextualInventoryViewForReward(RewardType::RESOURCE, coins, required);
        player.WaitForView(contextual);
    }

    void OpenSpeedups(TimerType type = TimerType::RESEARCH, int id = studyHabits) {
        const auto tokens = [] {
            return std::vector{
                InventoryItemDatumExtension::FromCounterUnit(*InventoryService::GetItem(fiveMinuteToken)),
                InventoryItemDatumExtension::FromCounterUnit(*InventoryService::GetItem(minuteToken))};
        };
        const auto timer = TimerTrackingController::Instance().GetTracker(type, id);
        ViewManager::Instance().PresentView(PelloryViewConstants::Instance().viewContextualInventoryPopup,
                                            ContextualInventoryViewPopulator::PopulateSetupArgs(tokens, timer));
        player.Settle();
    }
};

TEST_F(InventoryScreens, ACheckExplainsOnlyTheFirstThingThatIsShort) {
    using Service = UIInventoryService;
    Receive(Answers::Points(10));
    ReceiveItem(minuteToken, 2);
    ReceiveResource(coins, 100);
    ReceiveResource(snacks, 5);
    int unavailable = 0;
    const struct {
        std::function<bool()> check;
        /// A text in the popup that `check` opens if the player has too little of something. Null if the player has
        /// enough, because then no popup opens.
        const char* shown;
    } cases[] = {
        {[&] { return Service::DisplayViewIfPointsUnmet(10, [&] { ++unavailable; }); }, nullptr},
        {[] { return Service::DisplayViewIfPointsUnmet(11); }, "Not Enough Gems"},
        {[] { return Service::DisplayViewIfResourcesUnmet(100, 5, 0, 0); }, nullptr},
        {[] { return Service::DisplayViewIfResourcesUnmet(100, 6, 0, 1); }, "Not Enough Snacks"},
        {[] { return Service::DisplayViewIfCounterUnitsUnmet({{minuteToken, 2}}); }, nullptr},
        {[] { return Service::DisplayViewIfCounterUnitsUnmet({{minuteToken, 2}, {403, 1}, {401, 1}}); },
         "Not Enough Gold Star"},
        {[] { return Service::DisplayViewIfEnergyUnmet(Energy::Type::PVE, 0); }, "0 / 0"},
        {[] { return Service::DisplayViewIfEnergyUnmet(Energy::Type::PVE, 2.5f); }, "0 / 2"},
    };
    for (const auto& [check, shown] : cases) {
        SCOPED_TRACE(shown ? shown : "met");
        EXPECT_EQ(check(), shown != nullptr);
        player.Settle();
        const ViewManager& views = ViewManager::Instance();
        EXPECT_EQ(views.GetViewCountInLayer("modal") + views.GetViewCountInLayer("cost"), shown ? 1 : 0);
        EXPECT_TRUE(!shown || player.Sees(shown));
        CloseAllViews();
    }

    EXPECT_TRUE(Service::DisplayViewIfPointsUnmet(11, [&] { ++unavailable; }));
    player.Settle();
    EXPECT_EQ(unavailable, 1);
    EXPECT_FALSE(player.SeesView(costDetail));

    Receive(R"({"iap_products": [{"product_id": "pouch", "product_name": "Pouch of Gems", "product_points": 400}]})");
    player.Settle();
    EXPECT_TRUE(Service::DisplayViewIfPointsUnmet(11, [&] { ++unavailable; }));
    player.WaitFor("Pouch of Gems");
    EXPECT_EQ(unavailable, 1);
}

TEST_F(InventoryScreens, ACardShowsTheLargestUnitOfATimeAndTheOneKindOfTimer) {
    const std::pair<int64_t, const char*> times[] = {{0, "0s"},    {59, "59s"},    {60, "1m"},   {3599, "59m"},
                                                     {3600, "1h"}, {86399, "23h"}, {86400, "1d"}};
    for (const auto& [seconds, text] : times)
        EXPECT_EQ(InventoryWidgetDataFactory::FormatTimeValue(seconds), text);

    // The cards of all items are written into the same dictionary, as in a popup that is refreshed. No value of the
    // previous item may remain there.
    const DictionaryRef card;
    const auto marksOf = [&](int itemId) {
        InventoryWidgetDataFactory::PopulateCounterUnitCard(card, itemId);
        std::vector<std::string> marks;
        for (const auto& [key, value] : card) {
            if (value.IsText() || value.AsOr(false))
                marks.push_back(value.IsText() ? value.AsText() : key);
        }
        return marks;
    };
    EXPECT_THAT(marksOf(104), ElementsAre("is_research_speedup", "has_value", "5m"));
    EXPECT_THAT(marksOf(106), ElementsAre("is_hero_upgrade_speedup", "has_value", "5m"));
    EXPECT_THAT(marksOf(minuteToken), ElementsAre("has_value", "1m"));
    EXPECT_THAT(marksOf(501), ElementsAre("has_value", "1h"));
    EXPECT_THAT(marksOf(purseOfCoins), ElementsAre("has_value", "500"));
    EXPECT_THAT(marksOf(-1), IsEmpty());
}

TEST_F(InventoryScreens, TheInventoryOpensOnItsFirstFilledCategoryAndFollowsTheHoldingsAndTheTables) {
    ReceiveItem(purseOfCoins, 1);
    ReceiveItem(202, 4);
    ReceiveItem(99999, 1);
    OpenInventory();
    EXPECT_FALSE(player.SeesInCell("Purse of Coins", "Use Several")) << "there is only one";
    player.TapInCell("Purse of Coins", "Use");
    EXPECT_FALSE(player.CanTap("Use"));
    TakeCall(resourceTokensPath).Refuse("The purse is stuck");
    player.WaitFor("The purse is stuck");
    player.Tap("Okay");

    player.TapInCell("Purse of Coins", "Use");
    ExpectCall(resourceTokensPath, {{"resource_token_id", purseOfCoins}, {"amount", 1}})
        .Answer(R"({"user_items": {"201": {"counter_unit_id": 201, "count": 0, "last_modified": 2}}})");
    player.WaitFor("You used Purse of Coins x 1");
    EXPECT_FALSE(player.Sees("Purse of Coins"));

    player.TapInCell("Box of Snacks", "Use Several");
    ReceiveTables(R"({"items": {"202": null}})");
    player.Tap("Use");
    EXPECT_THAT(UntakenCalls(), IsEmpty());
    player.PressBack();
    ReceiveItem(202, 3, 2);
    player.WaitFor("Nothing here yet.");
    player.SaveScreenshot("inventory_empty");
}

TEST_F(InventoryScreens, ATypedAmountIsKeptWithinItsBoundsAndPricedWithoutOverflow) {
    Receive(Answers::Points(100));
    OpenInventory();
    player.Tap("Shop");
    player.TapInCell("5 Minute Speedup", "Buy");
    EXPECT_FALSE(player.CanTap("Less"));

    // With 32 bits, the price would overflow and be 4.
    player.Type("Amount", "214748365");
    EXPECT_TRUE(player.Sees("4,294,967,300"));
    player.Tap("Buy");
    EXPECT_TRUE(player.SeesView(costDetail));
    player.PressBack();

    for (const char* typed : {"0", "-3", ""}) {
        player.Type("Amount", typed);
        player.Tap("Buy");
        ExpectCall(purchasePath, {{"item_id", fiveMinuteToken}, {"amount", 1}}).Refuse("Sold out");
        player.WaitFor("Sold out");
        player.Tap("Okay");
    }
    CloseAllViews();

    ReceiveResource(coins, 100);
    OpenStorageForCoins(1200);
    player.TapInCell("Purse of Coins", "Buy");
    EXPECT_FALSE(player.CanTap("More"));
    player.Type("Amount", "7");
    player.Tap("Buy");
    ExpectCall(purchasePath, {{"item_id", purseOfCoins}, {"amount", 3}}).Answer();
    ExpectCall(resourceTokensPath, {{"resource_token_id", purseOfCoins}, {"amount", 3}})
        .Answer(R"({"resources": {"1": {"resource_type": 1, "amount": 1600}}})");
    player.WaitFor("You purchased and used Purse of Coins x 3");
    player.WaitFor("1,600 / 1,200");
}

TEST_F(InventoryScreens, TheUsePickerSuggestsWhatIsNeededButNoMoreThanIsOwnedAndKeepsTheChoiceAfterAnError) {
    ReceiveResource(coins, 100);
    ReceiveItem(purseOfCoins, 3);
    OpenStorageForCoins(9000);
    player.Tap("Use Several");
    EXPECT_TRUE(player.Sees("3 of 3"));
    player.Tap("Less");
    EXPECT_TRUE(player.Sees("1,100"));
    player.Tap("Use");
    ExpectCall(resourceTokensPath, {{"resource_token_id", purseOfCoins}, {"amount", 2}}).Refuse("Not now");
    player.WaitFor("Not now");
    player.Tap("Okay");
    EXPECT_TRUE(player.Sees("2 of 3"));
    CloseAllViews();

    OpenStorageForCoins(0);
    EXPECT_EQ(player.Find("100 / 0").GetComponentInParent<WidgetModel>()->Item("cost_progress"), 1);
    player.Tap("Use Several");
    EXPECT_TRUE(player.Sees("1 of 3"));
}

TEST_F(InventoryScreens, SpeedupsAreSizedToTheTimerWarnOfWasteAndCloseWithIt) {
    ReceiveConfig(R"({"manual_completion_timer_types": [2], "speedup_overspend_warning_seconds": 120,
        "speedup_overspend_warning_ratio": 1, "pricing": {"time_point_prices": [{"seconds": 0, "points": 7}]}})");
    Receive(Answers::Points(7));
    ReceiveItem(minuteToken, 5);
    ReceiveItem(fiveMinuteToken, 1);
    // The research still takes 170 seconds, so a token of 300 seconds wastes 130. With the configuration above, the
    // game only warns of waste that is longer than the remaining time.
    ReceiveResearch(170);
    OpenSpeedups();
    player.TapInCell("5 Minute Speedup", "Use");
    TakeCall(researchTokensPath).Answer(R"({"researches": []})");
    player.Settle();

    ReceiveResearch(100);
    OpenSpeedups();
    player.SaveScreenshot("inventory_speedups");

    player.TapInCell("5 Minute Speedup", "Use");
    player.WaitFor("Use Speed Up Token?");
    player.SaveScreenshot("inventory_overspend");
    player.Tap("Cancel");
    EXPECT_THAT(UntakenCalls(), IsEmpty());

    player.Tap("Finish Now");
    player.WaitFor("Speed up for");
    player.Tap("Yes");
    ExpectCall("game/requirement/complete_research_with_points/", {{"research_id", studyHabits}, {"level", 1}})
        .Refuse("Too late");
    player.WaitFor("Too late");
    player.Tap("Okay");

    player.TapInCell("1 Minute Speedup", "Use Several");
    EXPECT_TRUE(player.Sees("2 of 2"));
    player.SaveScreenshot("inventory_speedup_picker");
    player.Tap("Use");
    TakeCall(researchTokensPath).Answer(R"({"researches": []})");
    player.WaitFor("You used 1 Minute Speedup x 2");
    player.Settle();
    EXPECT_EQ(ViewManager::Instance().GetViewCountInLayer("modal"), 0);

    ReceiveResearch(3);
    OpenSpeedups();
    EXPECT_TRUE(player.SeesView(contextual));
    player.Advance(4);
    EXPECT_FALSE(player.SeesView(contextual));
    OpenSpeedups();
    EXPECT_EQ(ViewManager::Instance().GetViewCountInLayer("modal"), 0);
}

TEST_F(InventoryScreens, PointsFinishAHealOrAConstructionAndAVideoIsAskedForOnce) {
    ReceiveConfig(R"({"manual_completion_timer_types": [1, 14],
        "pricing": {"time_point_prices": [{"seconds": 0, "points": 7}]}})");
    // Makes each video shorten a timer by as many seconds as the attribute "res1_production" says.
    ReceiveTables(R"({"attribute_group_sets": {"rewarded_video_speedup_time": {"res1_production": [
        {"name": "rewarded_video_speedup_time", "attribute_name": "res1_production", "active": true}]}}})");
    ReceiveTownhall(1);
    const auto running = [&](const DictionaryRef& timer) {
        timer.Set("start_date", Now());
        timer.Set("completion_date", Now() + 600);
        return timer;
    };
    ReceiveRow("hero_healing_timers", 2, running({{"hero_type", 2}}));
    ReceiveRow("constructions", 1, running({{"land_id", 1}, {"level_regen_unit_id", 1}, {"level", 2}}));
    const auto finishNow = [&] {
        player.Tap("Finish Now");
        player.Tap("Yes");
    };

    OpenSpeedups(TimerType::HERO_HEALING, 2);
    finishNow();
    EXPECT_TRUE(player.SeesView(costDetail));
    player.PressBack();
    Receive(Answers::Points(7));
    finishNow();
    ExpectCall("game/hero/speedup_hero_heal", {{"hero_type", 2}}).Answer(R"({"hero_healing_timers": {"2": null}})");
    player.Settle();
    EXPECT_FALSE(player.SeesView(contextual));

    OpenSpeedups(TimerType::CONSTRUCTION, 1);
    player.SaveScreenshot("inventory_speedups_with_video");
    player.Tap("Watch");
    for (const char* path :
         {"game/rewarded_video/get_current_rewarded_video_watches/", "game/rewarded_video/request_ticket_for_target/",
          "game/city/speedup_building_construction_rewarded_video/"}) {
        player.Settle();
        EXPECT_FALSE(player.CanTap("Watch")) << path;
        TakeCall(path).Answer();
    }
    player.Settle();
    finishNow();
    TakeCall("game/city/speedup_building_construction/").Answer(R"({"constructions": {"1": null}})");
    player.Settle();
    EXPECT_FALSE(player.SeesView(contextual));
}

TEST_F(InventoryScreens, TheListsKeepTheirPlaceAndOutliveChangesToTheTables) {
    OpenInventory();
    player.Tap("Shop");
    player.Tap("Other");
    player.ScrollTo("Item List", "Furniture Polish");
    ReceiveItem(701, 3);
    player.Settle();
    EXPECT_TRUE(player.CanTap("Owned: 3"));

    ReceiveTables(R"({"inventory_categories": {"4": null}})");
    ReceiveItem(701, 4, 2);
    player.Settle();
    EXPECT_FALSE(player.Sees("Other"));
    EXPECT_TRUE(player.Sees("Paperback")) << "the tab beside it";
}

TEST_F(InventoryScreens, ThePickerAsksForThePriceOfTheNewestTables) {
    ReceiveResearch(1000);
    OpenSpeedups();
    player.TapInCell("5 Minute Speedup", "Buy");
    const auto dearer = New<CounterUnit>(*InventoryService::GetItem(fiveMinuteToken));
    dearer->pointsCost = 111;
    ReceiveTables(Format(R"({{"items": {{"102": {0}}}}})", ToJson(*dearer)));
    player.Settle();
    EXPECT_TRUE(player.Sees("444"));
}

TEST_F(InventoryScreens, EachScreenMayCloseWhileItsCallIsInFlight) {
    Receive(Answers::Points(100));
    ReceiveItem(purseOfCoins, 5);
    ReceiveItem(minuteToken, 5);
    ReceiveResearch(1000);
    const auto closeAndAnswer = [&](std::initializer_list<const char*> paths, const char* toast) {
        CloseAllViews();
        for (const char* path : paths)
            TakeCall(path).Answer();
        player.WaitFor(toast);
        player.Tap(toast);
    };

    OpenInventory();
    player.Tap("Resources");
    player.Tap("Use");
    closeAndAnswer({resourceTokensPath}, "You used Purse of Coins x 1");

    OpenSpeedups();
    player.Tap("Use Several");
    ASSERT_TRUE(player.SeesView(usePicker));
    player.Tap("Use");
    closeAndAnswer({researchTokensPath}, "You used 1 Minute Speedup x 5");

    OpenSpeedups();
    player.TapInCell("5 Minute Speedup", "Buy");
    ASSERT_TRUE(player.SeesView(buyPicker));
    player.Tap("Buy");
    closeAndAnswer({purchasePath, researchTokensPath}, "You purchased and used 5 Minute Speedup x 4");
}

TEST_F(InventoryScreens, ThePickersOfSpeedupsShrinkWithTheirTimerAndCloseWithIt) {
    Receive(Answers::Points(700));
    ReceiveItem(minuteToken, 5);
    const auto tapAsItEnds = [&](const char* label) {
        const auto timer = TimerTrackingController::Instance().GetTracker(TimerType::RESEARCH, studyHabits);
        while (timer->IsOngoing())
            player.Advance(0.1);
        player.TapAt(label);
    };
    ReceiveResearch(10);
    OpenSpeedups();
    tapAsItEnds("Use");

    ReceiveResearch(170);
    OpenSpeedups();
    player.Tap("Use Several");
    EXPECT_TRUE(player.Sees("3 of 3"));
    player.Advance(60);
    EXPECT_TRUE(player.Sees("2 of 2"));
    tapAsItEnds("Use");
    EXPECT_FALSE(player.SeesView(usePicker));

    ReceiveResearch(1000);
    OpenSpeedups();
    player.TapInCell("5 Minute Speedup", "Buy");
    EXPECT_TRUE(player.Sees("4"));
    player.Advance(500);
    EXPECT_TRUE(player.Sees("2"));
    EXPECT_FALSE(player.CanTap("More"));
    tapAsItEnds("Buy");
    EXPECT_FALSE(player.SeesView(buyPicker));
    EXPECT_THAT(UntakenCalls(), IsEmpty());
}

TEST_F(InventoryScreens, AQuestionAboutATimerThatHasGoneDoesNothing) {
    ReceiveConfig(R"({"manual_completion_timer_types": [2], "speedup_overspend_warning_seconds": 120,
        "speedup_overspend_warning_ratio": 1, "pricing": {"time_point_prices": [{"seconds": 0, "points": 7}]}})");
    Receive(Answers::Points(700));
    ReceiveItem(fiveMinuteToken, 1);
    const auto ask = [&](const char* label) {
        ReceiveResearch(10);
        OpenSpeedups();
        player.Tap(label);
        player.WaitFor("Yes");
    };
    for (const char* label : {"Finish Now", "Use"}) {
        ask(label);
        player.Advance(12);
        EXPECT_FALSE(player.Sees("Yes")) << label;
    }
    ask("Finish Now");
    ReceiveResearch(9000);
    player.TapAt("Yes");
    EXPECT_THAT(UntakenCalls(), IsEmpty());
}

TEST_F(InventoryScreens, TheEnergyWidgetsFollowTheClockUntilTheEnergyIsFull) {
    ReceiveTownhall(1);
    Present({"Energy", "dialog"});
    EXPECT_THAT(player.ShownTexts(), IsEmpty());

    ReceiveEnergy(49, 1);
    player.WaitFor("49");
    player.WaitFor("04:58");
    player.SaveScreenshot("energy_widgets");
    const WidgetModel& gauge = *player.Find("49").GetComponentInParent<WidgetModel>();
    EXPECT_EQ(gauge.Item("progress"), 0.98f);
    EXPECT_EQ(gauge.Item("is_overcap"), false);

    clock.Advance(TimeSpan::FromSeconds(300));
    player.WaitFor("50");
    EXPECT_THAT(player.ShownTexts(), ElementsAre("50"));
    EXPECT_EQ(gauge.Item("is_overcap"), true);
}

TEST_F(InventoryScreens, TheCheatPickersPutTheChoiceIntoTheCommand) {
    struct Tester : Object, ICheatDebugUIManager {
        void ShowTextEntry(const std::string&, const std::string&, const std::string&,
                           Completion<void(const std::optional<std::string>&)>, const std::string&) override {}
        void ShowStringListSelection(const std::string&, const std::vector<std::string>& options,
                                     Completion<void(const std::string&)> onSelect, bool, bool) override {
            onSelect(options.front());
        }
        void AddArgumentHandlers(const CheatArgumentHandlers&) override {}
        void AddChatCheats(const std::vector<ChatCheatListEntry>&) override {}
    };
    const Ref<Tester> tester = New<Tester>();
    const Ref<InventoryCheatProvider> provider = New<InventoryCheatProvider>();
    provider->SetUIManager(tester);

    std::vector<std::string> commands;
    for (const auto& [name, handler] : provider->ArgumentHandlers())
        handler("give X 5", "X", [&](const std::string& command) { commands.push_back(command); });
    EXPECT_THAT(commands, ElementsAre("give 101 5", "give Consumable 5"));
}

TEST_F(InventoryScreens, EnergyIsCalledFullOnlyAtItsCap) {
    ReceiveTables(R"({"energy": {"2": {"energy_type": 2, "base_cap": 50, "active": true}}})");
    for (const int amount : {10, 50}) {
        Receive(Format(R"({{"user_energy": {{"2": {{"energy_type": 2, "last_update_amount": {0}, "cap": 50, "rate": 0,
                            "rate_interval": 300, "last_update_time": {1}, "row_version": {0}}}}}}})",
                       amount, Now()));
        Present(PelloryViewConstants::Instance().viewRewardWithCapDetailPopup, {RewardType::ENERGY, 2, true, nullptr});
        EXPECT_EQ(player.Sees("Full"), amount == 50);
        CloseAllViews();
    }
}

TEST_F(InventoryScreens, AfterALostAnswerThePickersShowWhatHasHappened) {
    const auto loseAnswer = [&](const char* path) {
        TakeCall(path).Drop();
        player.WaitFor("Okay");
        player.Tap("Okay");
    };
    Receive(Answers::Points(100));
    ReceiveResource(coins, 100);
    OpenStorageForCoins(1100);
    player.TapInCell("Purse of Coins", "Buy");
    player.Tap("Buy");
    loseAnswer(purchasePath);
    ReceiveItem(purseOfCoins, 2);
    player.Settle();
    EXPECT_TRUE(player.Sees("You have ×2"));
    player.PressBack();

    player.Tap("Use Several");
    player.Tap("Use");
    loseAnswer(resourceTokensPath);
    ReceiveItem(purseOfCoins, 0, 2);
    ReceiveResource(coins, 1100);
    player.Settle();
    EXPECT_TRUE(player.Sees("You have ×0"));
    EXPECT_TRUE(player.Sees("2,100")) << "which is what another use would lead to";
}

} // namespace
} // namespace Pellory
