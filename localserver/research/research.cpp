#include "localserver/common/attributes.h"
#include "localserver/common/prerequisites.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/research/action_records.h"
#include "localserver/research/requirements.h"
#include "localserver/timers/timer.h"
#include "runtime/format.h"

namespace LocalServer {
namespace {

Value LevelRow(const Call& call) {
    return World::RequireRow("requirements", call.Int("research_id")).Get("levels").Get(ToText(call.Int("level")));
}

void RequireCategoryOpen(const Player& player, const Value& research) {
    for (const Value& category : World::Table("requirement_categories").AsList()) {
        if (category.Get("type") == research.Get("type") && category.Get("category") == research.Get("category"))
            RequireMet(player, category.Get("prerequisites"));
    }
}

/// Refuses the call if the client expects another price, because its tables are outdated.
void RequireExpectedCost(const Call& call, const Reward& cost) {
    const Value expected = call.Parsed<DictionaryRef>(cost.type == RewardType::Item ? "counter_units" : "resources");
    if (expected.Get(ToText(cost.id)) != Value(cost.amount))
        throw Refusal("The price of this research has changed. Restart the game to see the new price.");
}

void StartResearch(Call& call, const Player& player) {
    const int id = call.Int("research_id"), level = call.Int("level");
    const Value research = World::RequireRow("requirements", id), levelRow = LevelRow(call);
    if (research.Get("type") != Value(researchType) || levelRow.IsNull() || level != LevelOf(player, id) + 1)
        throw Refusal("The level of this research has changed. Open the research again, and then start it.");
    if (Timer::IsRunning(player, TimerType::Research, id))
        throw Refusal("This research is already running.");
    // The attribute counts the additional slots. Everybody has one more.
    if (Timer::CountRunning(player, TimerType::Research) > Attribute(player, "research_slots"))
        throw Refusal("All your research desks are in use. Wait until a research desk is free.");
    RequireUnfolded(player, "RESEARCH");
    RequireCategoryOpen(player, research);
    RequireMet(player, levelRow.Get("prerequisites"));
    for (const Reward& cost : CostsOf(levelRow)) {
        RequireExpectedCost(call, cost);
        Charge(player, cost);
    }
    Timer::Start(player, TimerType::Research, {{"research_id", id}, {"level", level}},
                 ShortenedDuration(player, levelRow.Get("research_time"), "research_speed"));
}

Timer RequireRunningResearch(const Call& call, const Player& player) {
    const Timer research(player, TimerType::Research, call.Int("research_id"));
    if (research.Level() != call.Int("level"))
        throw Refusal(
            "This research has already reached another level. Close this window, and open the research again.");
    return research;
}

void GrantResearchedLevel(Call& call, const Player& player, const Timer& research) {
    Grant(player, {RewardType::Requirement, call.Int("research_id"), research.Level()});
    call.answer["rewards"] = GrantAll(player, LevelRow(call).Get("rewards"));
    CountAction(player, "complete_research");
}

constexpr CompletionCalls completion{TimerType::Research, "game/requirement/complete_research/",
                                     "game/requirement/complete_research_with_points/", RequireRunningResearch,
                                     GrantResearchedLevel};

void SpeedUpWithTokens(Call& call, const Player& player) {
    RequireRunningResearch(call, player).ShortenWithTokens(call);
}

void SpeedUpWithVideo(Call& call, const Player& player) {
    RequireRunningResearch(call, player).ShortenWithVideo(call);
}

const Feature feature([](Game& game) {
    game.AddMember({.key = "researches"});
    game.AddCall("game/requirement/start_research/", StartResearch);
    completion.AddTo(game);
    game.AddCall("game/requirement/speedup_research_with_tokens/", SpeedUpWithTokens);
    game.AddCall("game/item/speedup_research_rewarded_video/", SpeedUpWithVideo);
});

} // namespace
} // namespace LocalServer
