#include "localserver/cast/outings.h"

#include "localserver/cast/deeds.h"
#include "localserver/core/feature.h"
#include "localserver/groups/crews.h"
#include "localserver/realm/rallies.h"
#include "runtime/format.h"

namespace LocalServer {
namespace {

constexpr const char* returnEvent = "neighbour_returns";
constexpr int secondsToDecide = 5;
constexpr size_t followersAtMost = 2;

std::optional<int> FreeHero(const Player& neighbour) {
    std::optional<int> free;
    if (!HasFreeSlot(neighbour))
        return free;
    // The first is for errands, so it is the last to be asked for anything else.
    for (const auto& [type, hero] : neighbour.Rows("user_heroes")) {
        if (hero.Get("active") == Value(true) && hero.Get("location_id").IsNull() && hero.Get("health").As<int>() > 0)
            free = std::stoi(type);
    }
    return free;
}

ValueDictionary With(const ValueDictionary& order, const ValueDictionary& more) {
    for (const auto& [key, value] : more)
        order[key] = value;
    return order;
}

/// They may be on their way already.
void TurnBack(const Player& neighbour, const ValueDictionary& arguments) {
    const auto march = FindObject(neighbour.state, marchesKind, {marchType, arguments.At("march_id").As<int64_t>()});
    if (march && !IsReturning(*march))
        Perform(neighbour, "game/world/recall_user_march",
                {{"march_type", marchType}, {"march_id", march->At("object_id")}});
}

const Feature feature([](Game& game) { game.AddEvent(returnEvent, TurnBack); });

} // namespace

bool CanGoOut(const Player& neighbour) {
    return FreeHero(neighbour).has_value();
}

ValueDictionary OrderTo(const ValueDictionary& site, Intent intent, int heroType) {
    return {{"target_type", site.At("object_type")},
            {"target_id", site.At("object_id")},
            {"target_x", site.At("x")},
            {"target_y", site.At("y")},
            {"target_z", site.At("z")},
            {"intent", intent},
            {"heroes", Format("[{0}]", heroType)}};
}

ValueDictionary SendOut(const Player& neighbour, const ValueDictionary& site, Intent intent,
                        const ValueDictionary& more) {
    const int hero = FreeHero(neighbour).value();
    Perform(neighbour, "game/world/send_user_reusable_march", With(OrderTo(site, intent, hero), more));
    const Value& marchId = neighbour.Row("user_heroes", hero).Get("location_id");
    return FindObject(neighbour.state, marchesKind, {marchType, marchId.As<int64_t>()}).value();
}

void CallBack(const Player& neighbour, int seconds, const ValueDictionary& march) {
    neighbour.Schedule(neighbour.Now() + seconds, returnEvent, {{"march_id", march.At("object_id")}});
}

void FollowLeader(const Player& leader, const ValueDictionary& march) {
    const Intent intent = IntentOf(march) == Intent::RallyPvp ? Intent::JoinPvpRally : Intent::JoinPveRally;
    const ValueDictionary rally{{"target_march_id", march.At("object_id")},
                                {"activity_model_type", 1},
                                {"activity_model_id", *DetailOf(march, Detail::ActivityId)}};
    size_t followers = 0;
    for (const Player& mate : CrewmatesOf(leader)) {
        if (followers == followersAtMost)
            return;
        if (const auto hero = IsNeighbour(mate) && MayRally(mate) ? FreeHero(mate) : std::nullopt)
            ScheduleDeed(mate, static_cast<int>(++followers) * secondsToDecide, "game/world/send_user_reusable_march",
                         With(OrderTo(HomeOf(leader), intent, *hero), rally));
    }
}

} // namespace LocalServer
