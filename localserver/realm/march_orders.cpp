#include "localserver/common/prerequisites.h"
#include "localserver/core/feature.h"
#include "localserver/realm/rallies.h"
#include "localserver/realm/visits.h"
#include "localserver/timers/timer.h"
#include "runtime/format.h"

// The calls by which players send their heroes out, on and home again.

namespace LocalServer {
namespace {

/// Whose home it goes to, as its owner shows themselves.
void ShowTargetsPicture(const ValueDictionary& march, const ValueDictionary& site) {
    constexpr int avatarComponent = 6, targetsAvatar = 2;
    const ValueList components = march.At("components").AsList();
    for (int index = components.Count() - 1; index >= 0; --index) {
        if (components[index].Get("component_type") == Value(avatarComponent) &&
            components[index].Get("component_id") == Value(targetsAvatar))
            components.RemoveAt(index);
    }
    if (site.At("object_type") != Value(SiteType::Home))
        return;
    const ValueDictionary picture = site.At("components").AsList()[0].DeepClone().AsDictionary();
    picture["component_id"] = targetsAvatar;
    components.Add(picture);
}

void Describe(const ValueDictionary& march, const ValueDictionary& site, Intent intent) {
    const bool isHome = site.At("object_type") == Value(SiteType::Home);
    march["description"] = ",,,,,,,,,";
    SetDetail(march, Detail::TargetName, TargetName(site));
    SetDetail(march, Detail::TargetGroupId, site.Get(isHome ? "owner_group_id" : "level"));
    SetDetail(march, Detail::TargetGroupTag, isHome ? site.Get("owner_group_name") : Value());
    SetDetail(march, Detail::TargetType, site.At("object_type"));
    SetDetail(march, Detail::TargetUserId, site.Get("owner_user_id"));
    SetDetail(march, Detail::Intent, intent);
    ShowTargetsPicture(march, site);
}

ValueDictionary TargetOf(const Call& call, const Player& player) {
    const auto site = FindObject(call.state, sitesKind, {call.Int("target_type"), call.Long("target_id")});
    if (!site || site->At("world_id") != Value(WorldIdOf(player)))
        throw Refusal("There is nobody there any more.");
    for (const char* axis : {"x", "y", "z"})
        call.Expect(Format("target_{0}", axis), site->At(axis));
    return *site;
}

ValueDictionary OwnMarch(const Player& player, ObjectKey key) {
    const auto march = FindObject(player.state, marchesKind, key);
    if (!march || march->At("owner_user_id") != Value(player.Id()))
        throw Refusal("They are not out any more.");
    return *march;
}

ValueDictionary OwnMarch(const Call& call, const Player& player) {
    return OwnMarch(player, {call.Int("march_type"), call.Long("march_id")});
}

void SetOut(const Call& call, const Player& player, const ValueDictionary& march, const ValueDictionary& site) {
    const auto intent = static_cast<Intent>(call.Int("intent"));
    const bool isRally = intent == Intent::RallyPve || intent == Intent::RallyPvp;
    const int wait = isRally ? RallyDuration(call, player) : 0;
    PayForVisit(call, player, site, intent);
    Describe(march, site, intent);
    march["state"] = nullptr;
    march["level"] = isRally ? rallyLevel : soloLevel;
    GoTo(player, march, site, wait);
    PrepareVisit(call, player, march, site);
}

void Answer(Call& call, const Player& player, const ValueDictionary& march) {
    call.answer["world_state"] = WorldStateOf(player);
    call.answer["request_march_type"] = march.At("object_type");
    call.answer["request_march_id"] = march.At("object_id");
}

ValueDictionary HeroToSend(const Call& call, const Player& player) {
    const auto types = call.Parsed<std::vector<int>>("heroes");
    if (types.size() != 1)
        throw Refusal("One Razeze goes out at a time.");
    const int type = types.front();
    const ValueDictionary hero = player.RequireRow("user_heroes", type);
    if (!hero.At("active").As<bool>() || hero.Get("post_id").IsNull())
        throw Refusal("They have no room of their own yet.");
    if (!hero.Get("location_id").IsNull())
        throw Refusal("They are out already.");
    if (hero.At("health").As<int>() < 1 || Timer::IsRunning(player, TimerType::HeroHealing, type))
        throw Refusal("They need some rest first.");
    return hero;
}

void SendMarch(Call& call, const Player& player) {
    RequireUnfolded(player, "REALM");
    const ValueDictionary hero = HeroToSend(call, player), site = TargetOf(call, player), home = HomeOf(player);
    if (!HasFreeSlot(player))
        throw Refusal("Somebody else has to come home first.");
    // The hero comes first, and then the player's picture, which is that of the home.
    const ValueDictionary member{{"model_type", 2},
                                 {"component_type", 2},
                                 {"component_id", hero.At("hero_type")},
                                 {"level", hero.At("level")},
                                 {"size", hero.At("health")}};
    const ValueList components{member, home.At("components").AsList()[0].DeepClone()};
    const ValueDictionary march{
        {"world_id", home.At("world_id")}, {"description", ""}, {"size", 1}, {"components", components}};
    for (const char* key : ownerKeys)
        march[key] = home.Get(key);
    AddObject(call.state, marchesKind, {marchType, call.state.NextId(marchesKind)}, march);
    PlaceAt(march, home);
    SetOut(call, player, march, site);
    hero["location_type"] = marchType;
    hero["location_id"] = march.At("object_id");
    Answer(call, player, march);
}

void MoveMarch(Call& call, const Player& player) {
    const ValueDictionary march = OwnMarch(call, player), site = TargetOf(call, player);
    if (!IsStationed(march))
        throw Refusal("They are still on their way.");
    for (const char* axis : {"x", "y", "z"})
        call.Expect(Format("source_{0}", axis), march.At(Format("destination_{0}", axis)));
    LeaveSite(player, march);
    SetOut(call, player, march, site);
    Answer(call, player, march);
}

void TurnBack(const Player& player, const ValueDictionary& march) {
    if (IsReturning(march))
        throw Refusal("They are on their way home already.");
    LeaveSite(player, march);
    GoHome(player, march);
}

void TurnOneBack(Call& call, const Player& player) {
    const ValueDictionary march = OwnMarch(call, player);
    TurnBack(player, march);
    Answer(call, player, march);
}

void TurnManyBack(Call& call, const Player& player) {
    for (const ObjectKey& key : KeysIn(call, "march_type_id_list"))
        TurnBack(player, OwnMarch(player, key));
    call.answer["world_state"] = WorldStateOf(player);
}

const Feature feature([](Game& game) {
    game.AddCall("game/world/send_user_reusable_march", SendMarch);
    game.AddCall("game/world/move_user_reusable_march", MoveMarch);
    game.AddCall("game/world/recall_user_march", TurnOneBack);
    game.AddCall("game/world/recall_user_march_many", TurnManyBack);
    game.AddCall("game/world/cancel_user_march", TurnOneBack);
});

} // namespace
} // namespace LocalServer
