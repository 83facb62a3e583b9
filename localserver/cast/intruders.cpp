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

// A few neighbours attack players' homes. At least every second attack comes from somebody whom the player can beat.
// Between two attacks there is half an hour of peace, which passes only while the player plays.

namespace LocalServer {
namespace {

constexpr const char* intrusionEvent = "intrusion";
constexpr const char* peaceKey = "seconds_of_peace";
constexpr const char* countKey = "intrusions";
constexpr const char* isThankedKey = "has_kept_the_door";

/// How often the server checks which players are due for an attack. The time is short, so that the conversation after
/// the first attack comes soon.
constexpr int secondsBetweenLooks = 15;
constexpr int64_t secondsOfPeace = 1800;
/// The time between the warning of the first attack and the moment when the attacker is sent.
constexpr int64_t secondsToPrepare = 150;
/// How many seconds `IsExpectingDrama` keeps expecting the first attack after it was due. The attack may never come,
/// because all neighbours may be unable to attack.
constexpr int64_t secondsOfPatience = 180;
/// How long an attacker waits before setting out. The player can already see them during this time. Rallies gather for
/// longer.
constexpr int secondsToDressUp = 90;

/// The conversation after the first attack.
constexpr int aftermathId = 941;
constexpr Reward doNotDisturbSign{RewardType::Item, 501, 1};

/// The ids of the neighbours who attack, the strongest first. The first one, Aspen, also leads the rallies against
/// homes.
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

/// Sends an attacker to the player's home. If `wins` is true, it is somebody who would beat the heroes that defend the
/// home now, and otherwise somebody who would lose to them. Returns false if no neighbour fits.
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

/// Returns for how many seconds the player has played since the last attack. The next attack is due at
/// `secondsOfPeace`. For the first attack, the count doesn't start at 0, but so high that only `secondsToPrepare` are
/// left.
int64_t PeaceOf(const Player& player) {
    return player.Saved().Get(peaceKey).AsOr<int64_t>(secondsOfPeace - secondsToPrepare);
}

/// Sends an attacker or a rally to the player's home, unless a shield protects the home. If nobody sets out, the server
/// tries again some seconds later.
void Intrude(const Player& player, const ValueDictionary&) {
    const int number = player[countKey].AsOr(0);
    if (IsShielded(player.state, HomeOf(player)))
        return;
    const bool isFair = number % 2 == 0, isForCrews = number % 4 == 3;
    // If the attacker is meant to win but no neighbour is strong enough, sends a neighbour who will lose.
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

/// Counts the time of peace for each active player who was warned of attacks, and schedules an attack when it is over.
/// After the first attack, the player gets a Do Not Disturb Sign, an item that keeps attackers away.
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
