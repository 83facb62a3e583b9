#include "localserver/cast/intruders.h"

#include "localserver/cast/deeds.h"
#include "localserver/cast/outings.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/groups/crews.h"
#include "localserver/realm/attacks.h"
#include "localserver/realm/fights.h"
#include "localserver/realm/shields.h"
#include "localserver/story/conversations.h"

#include <algorithm>

// A few neighbours attack players' homes. At least every second attack comes from somebody whom the player can beat.
// Between two attacks there is half an hour of peace, which passes only while the player plays.

namespace LocalServer {
namespace {

constexpr const char* attackEvent = "intrusion";
constexpr const char* peaceKey = "seconds_of_peace";
constexpr const char* attackCountKey = "intrusions";
constexpr const char* hasReceivedSignKey = "has_kept_the_door";

/// How often the server checks which players are due for an attack. The time is short, so that the conversation after
/// the first attack comes soon.
constexpr int secondsBetweenChecks = 15;
constexpr int64_t secondsBetweenAttacks = 1800;
/// The time between the warning of the first attack and the moment when the attacker is sent.
constexpr int64_t secondsToPrepare = 150;
/// For how many seconds of play `IsExpectingFight` still expects the first attack after it was due. The attack may
/// never come, for example because no neighbour can attack.
constexpr int64_t maxSecondsOverdue = 180;
/// How long an attacker waits before setting out. The player can already see them during this time. Rallies have a
/// waiting time of their own.
constexpr int secondsBeforeSettingOut = 90;

/// The conversation after the first attack.
constexpr int firstAttackConversationId = 941;
constexpr Reward doNotDisturbSign{RewardType::Item, 501, 1};

/// The ids of the neighbours who attack, the strongest first. The first one, Aspen, also leads the rallies against
/// homes.
constexpr int attackerIds[] = {900008, 900011, 900009, 900010};

bool IsHomeUnderAttack(const Player& player) {
    return std::ranges::any_of(AllObjects(player.state, marchesKind), [&](const DictionaryRef& march) {
        return !IsReturning(march) && DetailOf(march, Detail::TargetUserId) == player.Id() &&
               (IntentOf(march) == Intent::SoloPvp || IntentOf(march) == Intent::RallyPvp);
    });
}

bool IsAttacking(const Player& player) {
    return std::ranges::any_of(AllObjects(player.state, marchesKind), [&](const DictionaryRef& march) {
        const Intent intent = IntentOf(march);
        return !IsReturning(march) && march.At("owner_user_id") == Value(player.Id()) &&
               (intent == Intent::SoloPve || IsAttack(intent));
    });
}

/// Sends an attacker to the player's home. If `shouldWin` is true, it is somebody who would beat the heroes that defend
/// the home now, and otherwise somebody who would lose to them. Returns false if none of `attackerIds` fits.
bool SendAttacker(const Player& player, bool shouldWin) {
    for (const int id : attackerIds) {
        const Player attacker(player.state, id);
        const bool areCrewmates = CrewIdOf(player) && CrewIdOf(player) == CrewIdOf(attacker);
        if (areCrewmates || WorldIdOf(attacker) != WorldIdOf(player))
            continue;
        for (const int heroType : HeroesToSend(attacker)) {
            if (WouldWin(attacker, heroType, player) != shouldWin)
                continue;
            const DictionaryRef march = SendHero(attacker, heroType, HomeOf(player), Intent::SoloPvp);
            // A hero who is sent alone sets out at once. So the march gets a later departure here, and the player has
            // time to see it.
            GoTo(attacker, march, HomeOf(player), secondsBeforeSettingOut);
            return true;
        }
    }
    return false;
}

bool SendRally(const Player& player) {
    const Player leader(player.state, attackerIds[0]); // Aspen leads the neighbours' rallies against homes.
    if (!HasHeroToSend(leader) || WorldIdOf(leader) != WorldIdOf(player))
        return false;
    LeadRally(leader, HomeOf(player), Intent::RallyPvp);
    return true;
}

/// Returns for how many seconds the player has played since the last attack. The next attack is due at
/// `secondsBetweenAttacks`. For the first attack, the count doesn't start at 0, but so high that only
/// `secondsToPrepare` are left.
int64_t SecondsPlayedSinceAttackOn(const Player& player) {
    return player.Saved().Get(peaceKey).AsOr<int64_t>(secondsBetweenAttacks - secondsToPrepare);
}

/// Sends an attacker or a rally to the player's home. Does nothing if a shield protects the home, or if there is no
/// suitable attacker. Of each four attacks, the first and the third come from somebody who would lose, and the second
/// from somebody who would win, if possible. The fourth is a rally.
void AttackHome(const Player& player, const DictionaryRef&) {
    const int earlierAttacks = player[attackCountKey].AsOr(0);
    if (IsShielded(player.state, HomeOf(player)))
        return;
    const bool isRally = earlierAttacks % 4 == 3, shouldWin = !isRally && earlierAttacks % 2 == 1;
    bool hasSetOut = isRally ? SendRally(player) : SendAttacker(player, shouldWin);
    // If nobody who would win can come, sends somebody who would lose.
    if (shouldWin && !hasSetOut)
        hasSetOut = SendAttacker(player, /*shouldWin=*/false);
    // Returns before the time of peace is reset, so that a later check tries again.
    if (!hasSetOut)
        return;
    player[attackCountKey] = earlierAttacks + 1;
    player[peaceKey] = 0;
}

void GiveDoNotDisturbSign(const Player& player) {
    player[hasReceivedSignKey] = true;
    Grant(player, doNotDisturbSign);
    OfferConversation(player, firstAttackConversationId);
}

/// Counts the time of peace for each active player who was warned of attacks, and schedules an attack when it is over.
/// After the first attack, the player gets a Do Not Disturb Sign, an item that keeps attackers away.
void CheckWhoIsDueForAttack(State& state) {
    if (state.isQuiet)
        return;
    for (const Player& player : Player::Playing(state)) {
        if (!WasWarnedOfAttacks(player))
            continue;
        const int64_t previousPeace = SecondsPlayedSinceAttackOn(player);
        const int64_t peace = IsHomeUnderAttack(player) ? 0 : previousPeace + secondsBetweenChecks;
        player[peaceKey] = peace;
        if (peace == 0)
            continue;
        // Here, `previousPeace` is 0 only after an attack. A player who was never attacked begins with more than 0.
        const bool hasAttackJustEnded = previousPeace == 0;
        if (hasAttackJustEnded && player[hasReceivedSignKey].IsNull())
            GiveDoNotDisturbSign(player);
        if (peace >= secondsBetweenAttacks)
            player.Schedule(state.Now(), attackEvent);
    }
}

const Feature feature([](Game& game) {
    game.AddRecurringEvent("intruders", secondsBetweenChecks, CheckWhoIsDueForAttack);
    game.AddEvent(attackEvent, AttackHome);
});

} // namespace

bool IsExpectingFight(const Player& player) {
    // The player gets the Do Not Disturb Sign after the first attack.
    const bool hadFirstAttack = !player.Saved().Get(hasReceivedSignKey).IsNull();
    // If the first attack is overdue for too long, it may never come, so it is no longer expected.
    const bool isFirstAttackToCome = WasWarnedOfAttacks(player) && !hadFirstAttack &&
                                     SecondsPlayedSinceAttackOn(player) < secondsBetweenAttacks + maxSecondsOverdue;
    return isFirstAttackToCome || IsHomeUnderAttack(player) || IsAttacking(player);
}

} // namespace LocalServer
