/*
 * Sends neighbours' heroes on marches by performing the same calls as a player, and gets followers
 * for rallies. A free hero is chosen first, then the call is performed, and the new march is found
 * through the hero's row. Recalls and followers come later, through scheduled events, so the state
 * may have changed by then.
 */
#include "localserver/cast/outings.h"

#include "localserver/cast/deeds.h"
#include "localserver/core/feature.h"
#include "localserver/realm/rallies.h"
#include "localserver/timers/timer.h"
#include "runtime/json.h"

namespace LocalServer {
namespace {

constexpr const char* returnEvent = "neighbour_returns";
constexpr int secondsBetweenFollowers = 5;
constexpr int secondsOfGathering = 120;
constexpr size_t maxFollowers = 2;

bool IsFitToGo(const Player& neighbour, const Value& hero) {
    return hero.Get("health").As<int>() > 0 &&
           !Timer::IsRunning(neighbour, TimerType::HeroHealing, hero.Get("hero_type").As<int>());
}

/// Makes the neighbour recall the march, unless it has already set out for home.
void RecallMarch(const Player& neighbour, const DictionaryRef& arguments) {
    // The event holds only an id, so the march is looked up again. If it no longer exists, nothing
    // happens.
    const auto march = FindObject(neighbour.state, marchesKind, {marchType, arguments.At("march_id").As<int64_t>()});
    if (march && !IsReturning(*march))
        Perform(neighbour, "game/world/recall_user_march",
                {{"march_type", marchType}, {"march_id", march->At("object_id")}});
}

const Feature feature([](Game& game) { game.AddEvent(returnEvent, RecallMarch); });

} // namespace

std::vector<int> HeroesToSend(const Player& neighbour) {
    std::vector<int> heroTypes;
    if (!HasFreeMarchSlot(neighbour))
        return heroTypes;
    for (const auto& [type, hero] : neighbour.Rows("user_heroes")) {
        // A hero's `location_id` is null at home and holds the id of the march while away.
        const bool isAtHome = hero.Get("active") == Value(true) && hero.Get("location_id").IsNull();
        if (isAtHome && IsFitToGo(neighbour, hero))
            heroTypes.push_back(std::stoi(type));
    }
    return heroTypes;
}

bool HasHeroToSend(const Player& neighbour) {
    return !HeroesToSend(neighbour).empty();
}

DictionaryRef MarchParameters(const DictionaryRef& site, Intent intent, int heroType) {
    return {{"target_type", site.At("object_type")},
            {"target_id", site.At("object_id")},
            {"target_x", site.At("x")},
            {"target_y", site.At("y")},
            {"target_z", site.At("z")},
            {"intent", intent},
            {"heroes", Json::Write(ListRef{heroType})}};
}

DictionaryRef SendAnyHero(const Player& neighbour, const DictionaryRef& site, Intent intent,
                          const DictionaryRef& moreParameters) {
    const std::vector<int> heroes = HeroesToSend(neighbour);
    if (heroes.empty())
        throw Refusal("All of this neighbour's Razezes are busy, or need a rest.");
    // Takes the last free hero in the order of the rows.
    return SendHero(neighbour, heroes.back(), site, intent, moreParameters);
}

DictionaryRef SendHero(const Player& neighbour, int heroType, const DictionaryRef& site, Intent intent,
                       const DictionaryRef& moreParameters) {
    Perform(neighbour, "game/world/send_user_reusable_march",
            With(MarchParameters(site, intent, heroType), moreParameters));
    // `Perform` returns nothing, so the march id is read from the hero's row. This must come after
    // the call, which fills in `location_id`.
    const Value& marchId = neighbour.Row("user_heroes", heroType).Get("location_id");
    return FindObject(neighbour.state, marchesKind, {marchType, marchId.As<int64_t>()}).value();
}

void LeadRally(const Player& leader, const DictionaryRef& site, Intent intent) {
    // The leader's march has to exist first, because the followers' calls refer to its id.
    SendCrewmatesToRally(leader, SendAnyHero(leader, site, intent, {{"rally_duration", secondsOfGathering}}));
}

void RecallLater(const Player& neighbour, int seconds, const DictionaryRef& march) {
    neighbour.Schedule(neighbour.Now() + seconds, returnEvent, {{"march_id", march.At("object_id")}});
}

void SendCrewmatesToRally(const Player& leader, const DictionaryRef& march) {
    // Any intent other than `RallyPvp` is treated as a rally against a rival.
    const Intent intent = IntentOf(march) == Intent::RallyPvp ? Intent::JoinPvpRally : Intent::JoinPveRally;
    size_t followers = 0;
    for (const Player& mate : NeighboursInCrewOf(leader)) {
        if (followers == maxFollowers)
            return;
        if (!MayRally(mate) || !HasHeroToSend(mate))
            continue;
        // Only mates who can go are counted, so busy ones don't use up a place.
        ++followers;
        const int anyHeroType = HeroesToSend(mate).back();
        // The followers leave after 5 and 10 seconds, well within the 120 seconds of gathering
        // that `LeadRally` asks for. They march to the leader's home, not to the target of the
        // rally, and `target_march_id` tells which rally they join. The hero is chosen now,
        // although the call is made later.
        ScheduleDeed(
            mate, static_cast<int>(followers) * secondsBetweenFollowers, "game/world/send_user_reusable_march",
            With(MarchParameters(HomeOf(leader), intent, anyHeroType), {{"target_march_id", march.At("object_id")}}));
    }
}

} // namespace LocalServer
