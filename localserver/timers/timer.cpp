#include "localserver/timers/timer.h"

#include "localserver/common/attributes.h"
#include "localserver/common/rewards.h"
#include "localserver/core/world.h"
#include "localserver/home/production.h"
#include "localserver/store/videos.h"
#include "localserver/timers/timer_help.h"
#include "runtime/format.h"
#include "runtime/numeric.h"

#include <algorithm>

namespace LocalServer {
namespace {

/// A timer can be completed this many seconds before its end, because the client may make the call a little too early.
constexpr int secondsClientMayBeEarly = 2;

/// How the running timers of one type are saved in a member of the player: as rows, as a list, or as a single timer.
enum class Shape { RowsBySubject, List, OnlyOne };

struct TimerKind {
    const char* member;
    Shape shape;
    /// This and the next two fields name members of a timer's record. The first identifies the timer, such as the land
    /// of a construction. The second says what the timer changes, such as the room on this land, and the third which
    /// value it then has, such as the new level of the room or the new health of a hero.
    const char* subjectKey;
    const char* resultKey;
    const char* targetValueKey;
};

/// Only a construction has another result than its subject: its timer runs for a land, and the result is a room.
TimerKind KindOf(TimerType type) {
    using enum Shape;
    switch (type) {
    case TimerType::Construction:
        return {.member = "constructions",
                .shape = RowsBySubject,
                .subjectKey = "land_id",
                .resultKey = "level_regen_unit_id",
                .targetValueKey = "level"};
    case TimerType::Research:
        return {.member = "researches",
                .shape = List,
                .subjectKey = "research_id",
                .resultKey = "research_id",
                .targetValueKey = "level"};
    case TimerType::HeroTier:
        return {.member = "hero_tier_timer",
                .shape = OnlyOne,
                .subjectKey = "hero_type",
                .resultKey = "hero_type",
                .targetValueKey = "expected_value"};
    case TimerType::HeroHealing:
        return {.member = "hero_healing_timers",
                .shape = RowsBySubject,
                .subjectKey = "hero_type",
                .resultKey = "hero_type",
                .targetValueKey = "expected_value"};
    }
    Call::RefuseParameter("timer_type");
}

std::string DueEvent(TimerType type) {
    return Format("timer_{0}_due", static_cast<int>(type));
}

std::vector<Value> RecordsOf(const Player& player, const TimerKind& kind) {
    const Value& savedTimers = player.Saved().Get(kind.member);
    std::vector<Value> records;
    switch (kind.shape) {
    case Shape::RowsBySubject: records = savedTimers.AsOrDefault<DictionaryRef>().Entries().Values(); break;
    case Shape::List: records = savedTimers.AsOrDefault<ListRef>().Items(); break;
    case Shape::OnlyOne: records = {savedTimers}; break;
    }
    std::erase_if(records, &Value::IsNull);
    return records;
}

/// Returns the record of the timer, or null if it isn't running.
Value FindRecord(const Player& player, TimerType type, int subjectId) {
    const TimerKind kind = KindOf(type);
    const std::vector<Value> records = RecordsOf(player, kind);
    const auto found =
        std::ranges::find(records, Value(subjectId), [&](const Value& record) { return record.Get(kind.subjectKey); });
    return found == records.end() ? Value() : *found;
}

DictionaryRef RequireRunning(const Value& record) {
    if (record.IsNull())
        throw Refusal("This timer has already ended.");
    return record.AsDictionary();
}

const Value& PriceCurve(const char* currency) {
    return World::Setting("config").Get("pricing").Get(currency);
}

/// Returns the price of this many seconds, rounded up. `prices` is one of the configuration's price curves.
int PriceOf(int64_t seconds, const Value& prices) {
    if (seconds <= 0)
        return 0;
    const ListRef curve = prices.AsList();
    const auto valueAt = [&](int index, const char* key) { return curve[index].Get(key).As<float>(); };
    // Finds the section of the curve that contains `seconds`, and interpolates between its two ends. Beyond the end of
    // the curve, the price stays the same.
    for (int i = 1; i < curve.Count(); ++i) {
        if (static_cast<float>(seconds) >= valueAt(i, "seconds"))
            continue;
        const float slope =
            (valueAt(i, "points") - valueAt(i - 1, "points")) / (valueAt(i, "seconds") - valueAt(i - 1, "seconds"));
        return CeilToInt(slope * (static_cast<float>(seconds) - valueAt(i - 1, "seconds")) + valueAt(i - 1, "points"));
    }
    return CeilToInt(valueAt(curve.Count() - 1, "points"));
}

} // namespace

Timer::Timer(const Player& player, TimerType type, int subjectId)
    : player(player), type(type), subjectId(subjectId), record(RequireRunning(FindRecord(player, type, subjectId))) {}

void Timer::Start(const Player& player, TimerType type, const DictionaryRef& record, int seconds) {
    record["start_date"] = player.Now();
    record["completion_date"] = player.Now() + seconds;
    record["help_requested"] = false;
    const TimerKind kind = KindOf(type);
    const Value& subjectId = record.At(kind.subjectKey);
    switch (kind.shape) {
    case Shape::RowsBySubject: player.Rows(kind.member).Set(subjectId.ToString(), record); break;
    case Shape::List: ListAt(player.Saved(), kind.member).Add(record); break;
    case Shape::OnlyOne: player[kind.member] = record; break;
    }
    Timer(player, type, subjectId.As<int>()).ScheduleDueEvent();
}

bool Timer::IsRunning(const Player& player, TimerType type, int subjectId) {
    return !FindRecord(player, type, subjectId).IsNull();
}

int Timer::CountRunning(const Player& player, TimerType type) {
    return static_cast<int>(RecordsOf(player, KindOf(type)).size());
}

int Timer::Level() const {
    return record.At(KindOf(type).targetValueKey).As<int>();
}

bool Timer::IsDue() const {
    return CompletionDate() <= player.Now();
}

void Timer::RequireDue() const {
    if (CompletionDate() > player.Now() + secondsClientMayBeEarly)
        throw Refusal("This isn't finished yet. Wait until the timer ends.");
}

// Moves the start date as well as the end. So the total duration stays the same, and a progress bar jumps ahead.
void Timer::Shorten(int64_t seconds) const {
    const int64_t secondsSaved = std::clamp<int64_t>(CompletionDate() - player.Now(), 0, seconds);
    for (const char* date : {"start_date", "completion_date"})
        record[date] = record.At(date).As<int64_t>() - secondsSaved;
    ScheduleDueEvent();
}

// Schedules the event for the end of the timer. When a timer is shortened, its earlier event remains scheduled. `OnDue`
// ignores an event if its timer isn't due.
void Timer::ScheduleDueEvent() const {
    player.Schedule(CompletionDate(), DueEvent(type), {{"scope_id", subjectId}});
}

void Timer::OnDue(Game& game, TimerType type, void (*action)(const Player&, const Timer&)) {
    game.AddEvent(DueEvent(type), [=](const Player& player, const DictionaryRef& arguments) {
        const int subjectId = arguments.At("scope_id").As<int>();
        if (IsRunning(player, type, subjectId) && Timer(player, type, subjectId).IsDue())
            action(player, {player, type, subjectId});
    });
}

void Timer::ShortenWithTokens(const Call& call) const {
    call.Expect("expected_completion_date", CompletionDate());
    if (IsDue())
        throw Refusal("This is already finished, so you don't need to speed it up.");
    const Value token = UseItems(call, player, "speedup_token_id", ItemType::Speedup);
    if (token.Get("speedup_timer_type").AsOr(type) != type)
        throw Refusal("This item can't make this timer shorter. Choose another item."); // This also undoes `UseItems`.
    const int64_t secondsOfTokens = TotalValueOf(call, token);
    Shorten(secondsOfTokens);
}

void Timer::ShortenWithVideo(const Call& call) const {
    call.Expect("expected_completion_date", CompletionDate());
    if (IsDue())
        throw Refusal("This is already finished, so you don't need to speed it up.");
    UseUpSpeedUpTicket(player, call.Text("ticket_id"), static_cast<int>(type), subjectId);
    Shorten(static_cast<int64_t>(Attribute(player, "rewarded_video_speedup_time")));
}

// Charges the points that it costs to end the timer now. The second that has already begun isn't charged, because
// clients leave it out of the price that they show.
void Timer::ChargePointsToEnd() const {
    const int64_t wholeSeconds = CompletionDate() - player.Now() - 1;
    Charge(player, {RewardType::Points, /*id=*/0, PriceOf(wholeSeconds, PriceCurve("time_point_prices"))});
}

// The offer may differ slightly from the current price. The client has computed it a moment ago, and its time may be a
// little ahead of the server's.
void Timer::ChargeResourcesToEnd(const Value& offer) const {
    const int64_t secondsLeft = CompletionDate() - player.Now();
    for (const auto& [resource, prices] : PriceCurve("time_resource_prices").AsDictionary()) {
        const auto offered = offer.Get(resource).AsOrDefault<int64_t>();
        const int64_t currentPrice = PriceOf(secondsLeft, prices),
                      lowestPrice = PriceOf(secondsLeft - secondsClientMayBeEarly, prices);
        if (offered < lowestPrice)
            throw Refusal("The price has changed. Please try again.");
        Charge(player, {RewardType::Resource, std::stoi(resource), std::min(offered, currentPrice)});
    }
}

void Timer::RequestHelp() const {
    if (record.Get("help_requested").AsOr(false))
        throw Refusal("You've already asked your Crew to help with this.");
    record["help_requested"] = true;
    // The crew also sees who asks, and what the timer brings when it ends, its "fire_result": for example the id of a
    // room, and the room's new level.
    const DictionaryRef request = player.User().Clone();
    request["timer_type"] = type;
    request["slot"] = subjectId; // Clients read the id under both names.
    request["scope_id"] = subjectId;
    request["fire_result_id"] = record.At(KindOf(type).resultKey);
    request["fire_result_value"] = Level();
    request["helper_user_ids"] = ListRef();
    request["max_help_count"] = static_cast<int>(Attribute(player, "timer_help_slots"));
    HelpRequestsInCrewOf(player).Set(HelpKey(), request);
}

void Timer::WithdrawHelpRequest() const {
    record["help_requested"] = false;
    if (Value* request = HelpRequestsInCrewOf(player).Find(HelpKey()))
        *request = nullptr;
}

void Timer::End() const {
    WithdrawHelpRequest();
    const TimerKind kind = KindOf(type);
    // The shape says how the player's document contains the timers of this kind.
    switch (kind.shape) {
    case Shape::RowsBySubject: player.RemoveRow(kind.member, subjectId); break;
    case Shape::List: std::erase(ListAt(player.Saved(), kind.member).Items(), Value(record)); break;
    case Shape::OnlyOne: player[kind.member] = nullptr; break;
    }
}

std::string Timer::HelpKey() const {
    return Format("{0}_{1}_{2}", player.Id(), static_cast<int>(type), subjectId);
}

void CompletionCalls::AddTo(Game& game) const {
    // One call requires that the timer is due, and the other charges points to end it now.
    const auto addCall = [&](const char* path, void (Timer::*checkOrPay)() const) {
        game.AddCall(path, [*this, checkOrPay](Call& call, const Player& player) {
            const Timer timer = findTimer(call, player);
            (timer.*checkOrPay)();
            giveResult(call, player, timer);
            timer.End();
            UpdateProduction(player);
        });
    };
    addCall(duePath, &Timer::RequireDue);
    addCall(pointsPath, &Timer::ChargePointsToEnd);
    // Withdraws the request for help when the timer is due, because nobody can help with it any more.
    Timer::OnDue(game, type, [](const Player&, const Timer& timer) { timer.WithdrawHelpRequest(); });
}

} // namespace LocalServer
