#include "localserver/timers/timer.h"

#include "localserver/common/attributes.h"
#include "localserver/common/rewards.h"
#include "localserver/core/world.h"
#include "localserver/home/production.h"
#include "runtime/format.h"
#include "runtime/numeric.h"
#include "runtime/text.h"

#include <algorithm>

namespace LocalServer {
namespace {

/// The client's timers finish up to a second early, and it knows the time only to a second.
constexpr int graceSeconds = 2;

const Value& Find(const Player& player, TimerType type, int scopeId) {
    if (type == TimerType::Construction)
        return player.Row("constructions", scopeId);
    for (const Value& research : ListAt(player.Saved(), "researches")) {
        if (research.Get("research_id") == Value(scopeId))
            return research;
    }
    return Value::Null();
}

ValueDictionary RequireRunning(const Value& record) {
    if (record.IsNull())
        throw Refusal("That is no longer under way.");
    return record.AsDictionary();
}

/// Along the configuration's price curve, rounded up.
int PointsFor(int64_t seconds) {
    if (seconds <= 0)
        return 0;
    const ValueList curve = World::Setting("config").Get("pricing").Get("time_point_prices").AsList();
    const auto at = [&](int index, const char* key) { return curve[index].Get(key).As<float>(); };
    for (int i = 1; i < curve.Count(); ++i) {
        if (static_cast<float>(seconds) >= at(i, "seconds"))
            continue;
        const float slope = (at(i, "points") - at(i - 1, "points")) / (at(i, "seconds") - at(i - 1, "seconds"));
        return CeilToInt(slope * (static_cast<float>(seconds) - at(i - 1, "seconds")) + at(i - 1, "points"));
    }
    return CeilToInt(at(curve.Count() - 1, "points"));
}

} // namespace

Timer::Timer(const Player& player, TimerType type, int scopeId)
    : player(player), type(type), scopeId(scopeId), record(RequireRunning(Find(player, type, scopeId))) {}

void Timer::Start(const Player& player, TimerType type, const ValueDictionary& subject, int seconds) {
    subject["start_date"] = player.Now();
    subject["completion_date"] = player.Now() + seconds;
    subject["help_requested"] = false;
    if (type == TimerType::Construction)
        player.Rows("constructions").Set(subject.At("land_id").ToString(), subject);
    else
        ListAt(player.Saved(), "researches").Add(subject);
}

bool Timer::IsRunning(const Player& player, TimerType type, int scopeId) {
    return !Find(player, type, scopeId).IsNull();
}

int Timer::CountRunning(const Player& player, TimerType type) {
    if (type == TimerType::Research)
        return ListAt(player.Saved(), "researches").Count();
    const std::vector<Value> constructions = player.Rows("constructions").Entries().Values();
    return static_cast<int>(std::ranges::count_if(constructions, &Value::IsDictionary));
}

bool Timer::IsDue() const {
    return CompletionDate() <= player.Now();
}

void Timer::RequireDue() const {
    if (CompletionDate() > player.Now() + graceSeconds)
        throw Refusal("That is not finished yet.");
}

// The start moves too, so that the duration stays and a progress bar jumps ahead.
void Timer::Shorten(int64_t seconds) const {
    const int64_t saved = std::clamp<int64_t>(CompletionDate() - player.Now(), 0, seconds);
    for (const char* date : {"start_date", "completion_date"})
        record[date] = record.At(date).As<int64_t>() - saved;
}

void Timer::ShortenWithTokens(const Call& call) const {
    call.Expect("expected_completion_date", CompletionDate());
    if (type == TimerType::Construction && IsDue())
        throw Refusal("That is already finished.");
    const Value token = SpendItems(call, player, "speedup_token_id", ItemType::Speedup);
    if (token.Get("speedup_timer_type").AsOr(type) != type)
        throw Refusal("That item does not speed up this kind of timer.");
    Shorten(WorthOf(call, token));
}

void Timer::PayOff() const {
    Charge(player, {RewardType::Points, 0, PointsFor(CompletionDate() - player.Now())});
}

void Timer::RequestHelp() const {
    if (record.Get("help_requested").AsOr(false))
        throw Refusal("You have already asked for help with this.");
    record["help_requested"] = true;
    const ValueDictionary request = player.Rows("user").Clone();
    request["timer_type"] = type;
    request["slot"] = scopeId;
    request["scope_id"] = scopeId;
    request["fire_result_id"] = record.At(type == TimerType::Research ? "research_id" : "level_regen_unit_id");
    request["fire_result_value"] = Level();
    request["helper_user_ids"] = ValueList();
    request["max_help_count"] = static_cast<int>(Attribute(player, "timer_help_slots"));
    player.Rows("timer_help_requests").Set(HelpKey(), request);
}

void Timer::End() const {
    if (Value* request = player.Rows("timer_help_requests").Find(HelpKey()))
        *request = nullptr;
    if (type == TimerType::Construction)
        player.Rows("constructions").Set(ToText(scopeId), nullptr);
    else
        std::erase(ListAt(player.Saved(), "researches").Items(), Value(record));
}

std::string Timer::HelpKey() const {
    return Format("{0}_{1}_{2}", player.Id(), static_cast<int>(type), scopeId);
}

void CompletionCalls::AddTo(Game& game) const {
    const auto add = [&](const char* path, void (Timer::*settle)() const) {
        game.AddCall(path, [*this, settle](Call& call, const Player& player) {
            const Timer timer = find(call, player);
            (timer.*settle)();
            Complete(call, player, timer);
        });
    };
    add(duePath, &Timer::RequireDue);
    add(pointsPath, &Timer::PayOff);
}

void CompletionCalls::Complete(Call& call, const Player& player, const Timer& timer) const {
    deliver(call, player, timer);
    timer.End();
    UpdateProduction(player);
}

} // namespace LocalServer
