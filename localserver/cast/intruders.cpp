#include "localserver/cast/intruders.h"

#include "localserver/cast/deeds.h"
#include "localserver/cast/outings.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/groups/crews.h"
#include "localserver/realm/attacks.h"
#include "localserver/realm/fights.h"
#include "localserver/realm/shields.h"
#include "localserver/research/requirements.h"
#include "localserver/story/conversations.h"

#include <algorithm>

// A few neighbours cause drama at players' homes, every second time somebody whom the player can beat. In between there
// is half an hour of peace, which passes only while the player plays.

namespace LocalServer {
namespace {

constexpr const char* intrusionEvent = "intrusion";
constexpr const char* peaceKey = "seconds_of_peace";
constexpr const char* countKey = "intrusions";
constexpr const char* isThankedKey = "has_kept_the_door";

/// So that whoever has kept the door is cheered at once.
constexpr int secondsBetweenLooks = 15;
constexpr int64_t secondsOfPeace = 1800;
/// Between the first warning and whom it is about.
constexpr int64_t secondsToPrepare = 150;
/// For somebody who is due. There may be nobody who can come.
constexpr int64_t secondsOfPatience = 180;
/// Between being seen to come and setting out. The way there takes half a minute more, and a crew gathers for longer.
constexpr int secondsToDressUp = 90;

/// What is said after the first one.
constexpr int aftermathId = 941;
constexpr Reward doNotDisturbSign{RewardType::Item, 501, 1};

/// The strongest first. Aspen can bring a crew along.
constexpr int intruders[] = {900008, 900011, 900009, 900010};

bool IsBeingVisited(const Player& player) {
    return std::ranges::any_of(AllObjects(player.state, marchesKind), [&](const ValueDictionary& march) {
        return !IsReturning(march) && DetailOf(march, Detail::TargetUserId) == player.Id() &&
               (IntentOf(march) == Intent::SoloPvp || IntentOf(march) == Intent::RallyPvp);
    });
}

bool IsCausingDrama(const Player& player) {
    return std::ranges::any_of(AllObjects(player.state, marchesKind), [&](const ValueDictionary& march) {
        const Intent intent = IntentOf(march);
        return !IsReturning(march) && march.At("owner_user_id") == Value(player.Id()) &&
               (intent == Intent::SoloPve || IsAttack(intent));
    });
}

/// Whether somebody has set out who would win, or lose, against those who are there to defend it.
bool SendIntruder(const Player& player, bool wins) {
    for (const int id : intruders) {
        const Player intruder(player.state, id);
        if (WorldIdOf(intruder) != WorldIdOf(player) || (CrewIdOf(player) && CrewIdOf(player) == CrewIdOf(intruder)))
            continue;
        for (const int hero : HeroesToSend(intruder)) {
            if (WouldWin(intruder, hero, player) != wins)
                continue;
            GoTo(intruder, SendHero(intruder, hero, HomeOf(player), Intent::SoloPvp), HomeOf(player), secondsToDressUp);
            return true;
        }
    }
    return false;
}

bool SendCrew(const Player& player) {
    const Player leader(player.state, intruders[0]);
    const bool canGo = CanGoOut(leader) && WorldIdOf(leader) == WorldIdOf(player);
    if (canGo)
        GatherCrew(leader, HomeOf(player), Intent::RallyPvp);
    return canGo;
}

/// Since the last visit, or since the first warning.
int64_t PeaceOf(const Player& player) {
    return player.Saved().Get(peaceKey).AsOr<int64_t>(secondsOfPeace - secondsToPrepare);
}

/// Nobody at all comes to a home that wants no drama. Then the next look finds another.
void Intrude(const Player& player, const ValueDictionary&) {
    const int number = player[countKey].AsOr(0);
    if (IsShielded(player.state, HomeOf(player)))
        return;
    const bool isFair = number % 2 == 0, isForCrews = number % 4 == 3;
    // Against some players nobody wins any more.
    const bool isComing =
        isForCrews ? SendCrew(player) : (!isFair && SendIntruder(player, true)) || SendIntruder(player, false);
    if (!isComing)
        return;
    player[countKey] = number + 1;
    player[peaceKey] = 0;
}

void GiveSign(const Player& player) {
    player[isThankedKey] = true;
    Grant(player, doNotDisturbSign);
    OfferConversation(player, aftermathId);
}

/// Each visit is an event of its own, since a neighbour may be refused.
void LookAround(State& state) {
    if (state.isQuiet)
        return;
    for (const Player& player : Player::Playing(state)) {
        if (LevelOf(player, warningId) == 0)
            continue;
        const int64_t before = PeaceOf(player), peace = IsBeingVisited(player) ? 0 : before + secondsBetweenLooks;
        player[peaceKey] = peace;
        if (peace == 0)
            continue;
        if (before == 0 && player[isThankedKey].IsNull())
            GiveSign(player);
        if (peace >= secondsOfPeace)
            player.Schedule(state.Now(), intrusionEvent);
    }
}

const Feature feature([](Game& game) {
    game.AddRecurringEvent("intruders", secondsBetweenLooks, LookAround);
    game.AddEvent(intrusionEvent, Intrude);
});

} // namespace

bool IsExpectingDrama(const Player& player) {
    const bool isFirstToCome = LevelOf(player, warningId) > 0 && player.Saved().Get(isThankedKey).IsNull() &&
                               PeaceOf(player) < secondsOfPeace + secondsOfPatience;
    return isFirstToCome || IsBeingVisited(player) || IsCausingDrama(player);
}

} // namespace LocalServer
