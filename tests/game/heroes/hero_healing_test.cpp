/*
 * Drives the healing dialog and its prompt by taps, with the test in the role of the server. A
 * test sets the heroes' health, opens a view, and then checks texts, buttons and the calls that
 * were sent. An answer with a timer begins a heal, a null timer ends it, and the restored health
 * comes in a hero record of its own.
 */
#include "game/common/pellory_view_constants.h"
#include "tests/game/heroes/hero_fixture.h"
#include "tests/game/inventory/inventory_fixture.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

class HeroHealingTest : public WithPossessions<WithInterface<HeroTest>> {
protected:
    static constexpr int fullHealth = 200;

    // `health` is set last and wins over one in `changes`. The defaults of `Having` are sent again
    // each time, so a post or tier from an earlier call is overwritten unless it is passed again.
    void SetHealth(int heroType, int health, const DictionaryRef& changes = {}) {
        const DictionaryRef record = changes.Clone();
        record["health"] = health;
        Receive(Having(heroType, record));
    }

    void PresentHealing(const ListRef& args = {}) {
        Present(PelloryViewConstants::Instance().viewRazezeHealDialog, args);
    }
};

TEST_F(HeroHealingTest, RoommatesArePagedFromWhoNeedsCareMost) {
    ReceiveConfig(R"({"base_hero_healing_slots": 1})");
    SetHealth(mabel, 20);
    // Mabel's timer takes the only slot, which is why the dialog later says that all beds are in
    // use.
    Receive(Healing(mabel, 60));
    SetHealth(otto, fullHealth);
    SetHealth(juniper, 40, {{"location_type", 220}, {"location_id", 9}});
    SetHealth(wren, 60);
    ReceiveResource(snacks, 500);
    PresentHealing();
    // Low health alone doesn't put a hero first. Wren has 60 and can be healed now, Juniper has 40
    // but is away, Otto is at full health, and Mabel has 20 but is already healing. The second
    // "Wren" shows that paging wraps around. The tap on "Next" after her leaves the dialog at
    // Juniper, whom the next steps need.
    for (const char* name : {"Wren", "Juniper", "Otto", "Mabel", "Wren"}) {
        EXPECT_TRUE(player.Sees(name)) << name;
        player.SaveScreenshot(std::string("hero_healing_") + name);
        player.Tap("Next");
        player.Settle();
    }
    // A hero who is away can't be healed. A tap on "Destress" explains this, and sends no call.
    player.Tap("Destress");
    player.WaitFor("This Razeze is out and about. Wait for them to come home before they destress.");
    EXPECT_THAT(UntakenCalls(), testing::IsEmpty());
    player.Tap("Okay");
    player.Tap("Previous");
    player.Settle();
    EXPECT_TRUE(player.Sees("Wren"));
    EXPECT_TRUE(player.Sees("All beds for destressing are in use right now."));
    Receive(R"({"hero_healing_timers": {"1": null}})");
    player.Settle();
    EXPECT_FALSE(player.Sees("All beds for destressing are in use right now."));
}

TEST_F(HeroHealingTest, AHealIsPaidForAndCanBeHurried) {
    SetHealth(mabel, 100);
    PresentHealing({mabel});
    player.Tap("Destress");
    player.Settle();
    player.SaveScreenshot("hero_healing_too_dear");
    // The player has no snacks yet, so the tap must not send a call.
    EXPECT_THAT(UntakenCalls(), testing::IsEmpty());
    player.PressBack();
    player.Settle();

    PresentHealing({mabel});
    ReceiveResource(snacks, 500);
    player.Tap("Destress");
    // The button is off while the call is under way, so a second tap can't pay twice. After the
    // refusal it works again.
    EXPECT_FALSE(player.CanTap("Destress"));
    TakeCall("game/hero/heal_hero_v2/").Refuse("Not today");
    player.WaitFor("Not today");
    player.Tap("Okay");
    player.Tap("Destress");
    // The amount is what Mabel lacks: 200 - 100 = 100.
    ExpectCall("game/hero/heal_hero_v2/",
               {{"hero_type", mabel}, {"heal_amount", 100}, {"expected_costs", "[[2,2,52]]"}})
        .Answer(ToJson(Healing(mabel, 60)));
    player.Settle();

    Receive(Answers::Points(500));
    player.Tap("Speed Up");
    player.Tap("Yes");
    ExpectCall("game/hero/speedup_hero_heal", {{"hero_type", mabel}}).Answer(R"({"hero_healing_timers": {"1": null}})");
    // The answer above just removes the timer. The dialog needs this record to learn that she is
    // well.
    SetHealth(mabel, fullHealth);
    EXPECT_TRUE(player.Sees("Feeling great!"));
}

TEST_F(HeroHealingTest, WithNobodyAtHomeThereIsNobodyToHeal) {
    // Mabel is the only hero and has no post, so the dialog has nobody to show and its button must
    // be off.
    SetHealth(mabel, 20, {{"post_id", Value()}});
    PresentHealing({mabel});
    player.SaveScreenshot("hero_healing_empty");
    EXPECT_FALSE(player.CanTap("Destress"));
    CloseAllViews();
    // The test asks the dialog to begin with Mabel. But she has no room, so the dialog must show another hero.
    SetHealth(otto, 20);
    PresentHealing({mabel});
    EXPECT_TRUE(player.Sees("Otto"));
}

TEST_F(HeroHealingTest, WhoeverGoesLeavesTheOthersToHeal) {
    SetHealth(mabel, 20);
    SetHealth(otto, 80, {{"hero_tier", 9}});
    PresentHealing({otto});
    EXPECT_TRUE(player.Sees("Otto")) << "at a tier that the tables lack";
    // Removes Otto while the dialog shows him. It must move on to Mabel instead of keeping a hero
    // who is gone.
    Receive(R"({"user_heroes": {"2": null}})");
    player.Settle();
    EXPECT_TRUE(player.Sees("Mabel"));
}

TEST_F(HeroHealingTest, APromptLeadsToTheHeroInNeed) {
    SetHealth(mabel, 100);
    // Otto needs care more than Mabel does, but the dialog must open at the hero whom the prompt
    // was about.
    SetHealth(otto, 20);
    Present({"Heroes/HeroHealPrompt", "modal"}, {mabel});
    player.SaveScreenshot("hero_heal_prompt");
    player.Tap("Destress");
    player.WaitForView("Heroes/RazezeHealDialog");
    EXPECT_FALSE(player.SeesView("Heroes/HeroHealPrompt"));
    EXPECT_TRUE(player.Sees("Mabel"));

    // Wren was never received, so the player doesn't own her and the prompt logs an error.
    Present({"Heroes/HeroHealPrompt", "modal"}, {wren});
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre(testing::HasSubstr("You do not own this roomy!")));
}

} // namespace
} // namespace Pellory
