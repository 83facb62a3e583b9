/*
 * Runs research from its start to its rewards. `StartResearch` checks that the level is the next
 * one and open to the household, compares the price with the client's, charges it and starts a
 * timer. `completion` later pairs `ResearchOf`, which finds that timer, with `GrantLevel`, which
 * hands out the level and its rewards. Tokens shorten the timer and can finish the research in the
 * same call.
 */
#include "localserver/features/features.h"
#include "localserver/game/rules.h"
#include "localserver/game/timer.h"
#include "localserver/game/wallet.h"
#include "localserver/world.h"
#include "runtime/text.h"

namespace LocalServer {
namespace {

constexpr int researchType = 2;

// Null if the research has no such level, which `StartResearch` refuses.
Value LevelRow(const Call& call) {
    return World::Row("requirements", call.Int("research_id")).Get("levels").Get(ToText(call.Int("level")));
}

// All matching categories must be open. A research that matches none is not held back here.
void RequireCategoryOpen(const Household& household, const Value& research) {
    for (const Value& category : World::Table("requirement_categories").AsList()) {
        if (category.Get("type") == research.Get("type") && category.Get("category") == research.Get("category"))
            RequireMet(household, category.Get("prerequisites"));
    }
}

/// The client says what it expects to pay, which catches a client with outdated tables.
void RequireExpected(const Call& call, const Reward& cost) {
    // A cost of 500 of resource 3 needs an entry "3" with 500 in `resources`; items are looked up
    // in `counter_units` instead. A missing entry is refused like a wrong one.
    const Value expected = call.ParsedJson(cost.type == RewardType::Item ? "counter_units" : "resources");
    if (expected.Get(ToText(cost.id)) != Value(cost.amount))
        throw Refusal("The price of this research has changed.");
}

void StartResearch(Call& call, Household& household) {
    const int id = call.Int("research_id"), level = call.Int("level");
    const Value research = World::Row("requirements", id), row = LevelRow(call);
    // At level 2, only level 3 can be started, so no level is skipped or paid for twice.
    if (research.Get("type") != Value(researchType) || row.IsNull() || level != LevelOf(household, id) + 1)
        throw Refusal("That level cannot be researched now.");
    if (Timer::IsRunning(household, TimerType::Research, id))
        throw Refusal("This research is already under way.");
    if (Timer::CountRunning(household, TimerType::Research) > Attribute(household, "research_slots"))
        throw Refusal("All your research desks are in use.");
    RequireUnfolded(household, "RESEARCH");
    RequireCategoryOpen(household, research);
    RequireMet(household, row.Get("prerequisites"));
    for (const Reward& cost : CostsOf(row)) {
        RequireExpected(call, cost);
        Charge(household, cost);
    }
    Timer::Start(household, TimerType::Research, {{"research_id", id}, {"level", level}},
                 Hastened(household, row.Get("research_time"), "research_speed"));
}

Timer ResearchOf(const Call& call, const Household& household) {
    const Timer research(household, TimerType::Research, call.Int("research_id"));
    // `GrantLevel` takes the level from the timer but the rewards from the level in the call. This
    // check makes the two agree, so nobody can finish one level and claim the rewards of another.
    if (research.Level() != call.Int("level"))
        throw Refusal("Another level of this research is under way.");
    return research;
}

void GrantLevel(Call& call, const Household& household, const Timer& research) {
    Grant(household, {RewardType::Requirement, call.Int("research_id"), research.Level()});
    // A level without rewards gives an empty list, so the answer has `rewards` either way.
    const ValueList rewards = LevelRow(call).Get("rewards").AsOr<ValueList>();
    for (const Value& reward : rewards)
        Grant(household, Reward::Read(reward));
    call.answer["rewards"] = rewards;
}

constexpr CompletionCalls completion{"game/requirement/complete_research/",
                                     "game/requirement/complete_research_with_points/", ResearchOf, GrantLevel};

void SpeedUpWithTokens(Call& call, Household& household) {
    const Timer research = ResearchOf(call, household);
    research.ShortenWithTokens(call);
    // If the tokens were enough, the level is granted at once by the same path as the ordinary
    // completion call. Otherwise the shortened timer keeps running.
    if (research.IsDue())
        completion.Complete(call, household, research);
}

} // namespace

void AddResearch(Routes& routes) {
    AddGameCall(routes, "game/requirement/start_research/", StartResearch);
    completion.AddTo(routes);
    AddGameCall(routes, "game/requirement/speedup_research_with_tokens/", SpeedUpWithTokens);
}

} // namespace LocalServer
