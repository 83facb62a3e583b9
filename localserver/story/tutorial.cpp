#include "localserver/story/tutorial.h"

#include "localserver/common/prerequisites.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "runtime/format.h"

#include <algorithm>

namespace LocalServer {
namespace {

/// The tutorial consists of several tracks, each with its own stages. Every new player goes through this one. The
/// others begin later in the story, when the player needs help to find something.
constexpr int trackForNewPlayers = 1;

DictionaryRef FindOrAddStageRecord(const Call& call, const Player& player) {
    const int track = call.Int("tutorial_track"), stage = call.Int("tutorial_stage");
    if (World::RequireRow("tutorials", track).Get(ToText(stage)).IsNull())
        throw Refusal("Something went wrong in the tutorial. Please restart the game.");
    const DictionaryRef record = DictionaryAt(DictionaryAt(player.Rows("tutorial"), ToText(track)), ToText(stage));
    record.Set("tutorial_track", track);
    record.Set("tutorial_stage", stage);
    return record;
}

// The next two functions handle calls that a client repeats until they succeed. A repeated call has no further effect.

void StartStage(Call& call, const Player& player) {
    FindOrAddStageRecord(call, player);
}

void CompleteStage(Call& call, const Player& player) {
    const DictionaryRef record = FindOrAddStageRecord(call, player);
    if (record.Get("completion_date").IsNull())
        record.Set("completion_date", player.Now());
}

const Feature feature([](Game& game) {
    game.AddMember({.key = "tutorial"});
    game.AddCall("game/tutorial/set_first_download/",
                 [](Call& call, const Player& player) { player["first_download_finished"] = call.Bool("finished"); });
    game.AddCall("game/tutorial/on_tutorial_stage_starts/", StartStage);
    game.AddCall("game/tutorial/set_tutorial_stage/", CompleteStage);
    // Clients also make this call to count how often the player has played a mini game. This can end a stage of the
    // tutorial.
    game.AddConsequence("game/item/purchase_items_with_points/",
                        [](Call&, const Player& player) { EndNeedlessTutorialStages(player); });
});

} // namespace

void EndNeedlessTutorialStages(const Player& player) {
    for (const auto& [track, records] : player.Rows("tutorial")) {
        for (const auto& [number, record] : records.AsOrDefault<DictionaryRef>()) {
            const Value& stage = World::Table("tutorials").Get(track).Get(number);
            // The client only starts a stage if these prerequisites are met. If they aren't met any more, the player no
            // longer needs what the stage would show.
            if (record.Get("completion_date").IsNull() && !AreMet(player, stage.Get("start_prerequisites")))
                record.AsDictionary().Set("completion_date", player.Now());
        }
    }
}

void CompleteTutorial(const Player& player) {
    for (const auto& [track, stages] : World::Table("tutorials").AsDictionary()) {
        for (const auto& [number, stage] : stages.AsDictionary())
            DictionaryAt(player.Rows("tutorial"), track)[number] =
                DictionaryRef{{"tutorial_track", stage.Get("tutorial_track")},
                              {"tutorial_stage", stage.Get("tutorial_stage")},
                              {"completion_date", player.Now()}};
    }
}

bool HasCompletedTutorial(const Player& player) {
    return std::ranges::none_of(
        World::RequireRow("tutorials", trackForNewPlayers).AsDictionary(), [&](const auto& stage) {
            return player.Row("tutorial", trackForNewPlayers).Get(stage.key).Get("completion_date").IsNull();
        });
}

} // namespace LocalServer
