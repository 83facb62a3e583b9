#include "localserver/common/prerequisites.h"
#include "localserver/core/feature.h"
#include "localserver/realm/rallies.h"
#include "localserver/realm/visits.h"
#include "localserver/timers/timer.h"
#include "runtime/format.h"

// This file has the calls with which players send their heroes out, to another site, or home.

namespace LocalServer {
namespace {

DictionaryRef RequireTarget(const Call& call, const Player& player) {
    const auto site = FindObject(call.state, sitesKind, {call.Int("target_type"), call.Long("target_id")});
    const auto isThere = [&](const char* axis) {
        return site->At(axis) == Value(call.Int(Format("target_{0}", axis)));
    };
    // Refuses the call if the site is no longer where the client has seen it. For example, a home may have moved.
    if (!site || site->At("world_id") != Value(WorldIdOf(player)) || !isThere("x") || !isThere("y") || !isThere("z"))
        throw Refusal("The place that you chose is no longer here. Choose another place on the map.");
    return *site;
}

DictionaryRef RequireOwnMarch(const Player& player, ObjectKey key) {
    const auto march = FindObject(player.state, marchesKind, key);
    if (!march || march->At("owner_user_id") != Value(player.Id()))
        throw Refusal("This Razeze is already back home.");
    return *march;
}

DictionaryRef RequireOwnMarch(const Call& call, const Player& player) {
    return RequireOwnMarch(player, {call.Int("march_type"), call.Long("march_id")});
}

void SetOut(const Call& call, const Player& player, const DictionaryRef& march, const DictionaryRef& site) {
    const auto intent = static_cast<Intent>(call.Int("intent"));
    const bool isRally = intent == Intent::RallyPve || intent == Intent::RallyPvp;
    const int secondsToWait = isRally ? RallyDuration(call, player) : 0;
    CheckAndPayVisit(call, player, site, intent);
    march["description"] = ",,,,,,,,,"; // The ten details of `Detail`, all empty.
    SetDetail(march, Detail::Intent, intent);
    DescribeTarget(march, site);
    march["state"] = nullptr;
    march["level"] = isRally ? rallyLevel : soloLevel;
    GoTo(player, march, site, secondsToWait);
    // Does nothing for some intents, such as working at a job. For a rally, it needs the times that `GoTo` has set.
    RegisterForFight(call, player, march, site);
}

void AnswerWithMarch(Call& call, const Player& player, const DictionaryRef& march) {
    call.answer["world_state"] = WorldStateOf(player);
    call.answer["request_march_type"] = march.At("object_type");
    call.answer["request_march_id"] = march.At("object_id");
}

DictionaryRef RequireHeroToSend(const Call& call, const Player& player) {
    const auto types = call.Parsed<std::vector<int>>("heroes");
    if (types.size() != 1)
        throw Refusal("Choose one Razeze to send into the city.");
    const int type = types.front();
    const DictionaryRef hero = player.RequireRow("user_heroes", type, "This Razeze doesn't live with you yet.");
    if (!hero.At("active").As<bool>() || hero.Get("post_id").IsNull())
        throw Refusal("Give this Razeze a bedroom before you send them out.");
    if (!hero.Get("location_id").IsNull())
        throw Refusal("This Razeze is already out in the city.");
    if (hero.At("health").As<int>() < 1 || Timer::IsRunning(player, TimerType::HeroHealing, type))
        throw Refusal("This Razeze is too stressed to go out. Destress them first.");
    return hero;
}

void SendMarch(Call& call, const Player& player) {
    RequireUnfolded(player, "REALM");
    const DictionaryRef hero = RequireHeroToSend(call, player), site = RequireTarget(call, player),
                        home = HomeOf(player);
    if (!HasFreeMarchSlot(player))
        throw Refusal(
            "You can't send out more Razezes right now. Wait until a Razeze comes home, or call a Razeze home.");
    // The "size" of a hero is their health, and that of a march is the number of heroes.
    const DictionaryRef heroComponent{{"model_type", ModelType::March},
                                      {"component_type", ComponentType::Hero},
                                      {"component_id", hero.At("hero_type")},
                                      {"level", hero.At("level")},
                                      {"size", hero.At("health")}};
    const DictionaryRef march{
        {"world_id", home.At("world_id")}, {"description", ""}, {"size", 1}, {"components", ListRef{heroComponent}}};
    CopyOwnerWithAvatar(home, march);
    AddObject(call.state, marchesKind, {marchType, call.state.NextNumber(marchesKind)}, march);
    PlaceAt(march, home);
    // If this refuses the call, the new march is undone, too.
    SetOut(call, player, march, site);
    hero["location_type"] = marchType;
    hero["location_id"] = march.At("object_id");
    AnswerWithMarch(call, player, march);
}

void MoveMarch(Call& call, const Player& player) {
    const DictionaryRef march = RequireOwnMarch(call, player), site = RequireTarget(call, player);
    if (!IsStationed(march))
        throw Refusal("This Razeze is still on the way. Wait until they've arrived.");
    // The march's new source is its last destination. Refuses the call if the client expects another source.
    for (const char* axis : {"x", "y", "z"})
        call.Expect(Format("source_{0}", axis), march.At(Format("destination_{0}", axis)));
    BreakOffVisit(player, march);
    SetOut(call, player, march, site);
    AnswerWithMarch(call, player, march);
}

void Recall(const Player& player, const DictionaryRef& march) {
    if (IsReturning(march))
        throw Refusal("This Razeze is already on the way home.");
    BreakOffVisit(player, march);
    GoHome(player, march);
}

void RecallMarch(Call& call, const Player& player) {
    const DictionaryRef march = RequireOwnMarch(call, player);
    Recall(player, march);
    AnswerWithMarch(call, player, march);
}

void RecallMarches(Call& call, const Player& player) {
    for (const ObjectKey& key : KeysIn(call, "march_type_id_list"))
        Recall(player, RequireOwnMarch(player, key));
    call.answer["world_state"] = WorldStateOf(player);
}

const Feature feature([](Game& game) {
    game.AddCall("game/world/send_user_reusable_march", SendMarch);
    game.AddCall("game/world/move_user_reusable_march", MoveMarch);
    game.AddCall("game/world/recall_user_march", RecallMarch);
    game.AddCall("game/world/recall_user_march_many", RecallMarches);
    game.AddCall("game/world/cancel_user_march", RecallMarch);
});

} // namespace
} // namespace LocalServer
