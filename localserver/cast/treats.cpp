#include "localserver/cast/deeds.h"
#include "localserver/core/feature.h"
#include "localserver/story/tutorial.h"

// The neighbours regularly buy something for the crews of active players. The first time is soon after a player has
// joined a crew.

namespace LocalServer {
namespace {

constexpr int secondsBetweenTreats = 210;
constexpr int secondsToShop = 8;
constexpr const char* treatCountKey = "treats_had";
/// Products with chests for the crew of the player who buys them.
constexpr const char* crewProductIds[] = {"pellory.fruit_baskets", "pellory.crew_picnic"};

/// Lets a neighbour in the player's crew buy chests for this crew. The neighbours take turns.
void TreatCrewOf(const Player& player) {
    const std::vector<Player> mates = NeighboursInCrewOf(player);
    if (mates.empty())
        return;
    Value& savedCount = player[treatCountKey];
    const auto earlierTreats = savedCount.AsOr<size_t>(0);
    savedCount = earlierTreats + 1;
    ScheduleDeed(mates[earlierTreats % mates.size()], secondsToShop, "game/purchase/buy_local_store_product/",
                 {{"product_id", crewProductIds[earlierTreats % std::size(crewProductIds)]}, {"product_count", 1}});
}

void TreatNewMember(Call&, const Player& player) {
    const bool hadNoTreat = player[treatCountKey].IsNull();
    if (hadNoTreat)
        TreatCrewOf(player);
}

void TreatCrews(State& state) {
    for (const Player& player : OneActivePlayerPerCrew(state)) {
        if (HasCompletedTutorial(player))
            TreatCrewOf(player);
    }
}

const Feature feature([](Game& game) {
    game.AddRecurringEvent("treats", secondsBetweenTreats, TreatCrews);
    for (const char* path : {"game/group/request_join/", "game/group/accept_invite/"})
        game.AddReaction(path, TreatNewMember);
});

} // namespace
} // namespace LocalServer
