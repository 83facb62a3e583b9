#pragma once

#include "app/stores/base_store.h"
#include "game/story/records/tutorial_stage.h"
#include "observation/observable_dictionary.h"
#include "observation/observable_hash_set.h"
#include "observation/observable_list.h"
#include "runtime/date_time.h"

namespace Nuvo {
class BaseUserKeyValueStorage;
}

namespace Pellory {

struct GameState;

/// The player's way through the tutorial: the stages that the server has recorded, and the checkpoints and shown
/// conversations that the device remembers. `TutorialService` writes the latter.
class TutorialStore : public BaseStore<TutorialStore> {
public:
    using TrackRecords = ObservableDictionary<int, Ref<UserTutorialStage>>;
    /// Sub-steps by track and stage.
    using ShownConversations = Dictionary<int, Dictionary<int, std::vector<int>>>;
    /// Each one's expiry, if it has one, by id.
    using Checkpoints = Dictionary<int, std::optional<int64_t>>;

    static constexpr const char* KEY_COMPLETED_TUTORIAL_CONVERSATION_DICTIONARY = "tutorial_conversation_dictionary";
    static constexpr const char* KEY_STORED_TUTORIAL_CHECKPOINTS_DICT = "tutorial_checkpoints_dict";

    TutorialStore();

    /// Null past a track's end.
    static Ref<TutorialStage> FindStage(int track, int stage);

    void OnGameStateUpdate(const GameState& gameState);

    /// Reads what the device remembers, once, and forgets whatever has expired or lies ahead of the player.
    /// Does nothing until the user's storage and the tables are there.
    void LoadStoredTables();

    ObservableDictionary<int, Ref<TrackRecords>> userTutorials;
    /// The highest completed stage of each track. It only grows.
    ObservableDictionary<int, int> currentTutorialStage;
    /// Of both kinds.
    ObservableList<int> tutorialCheckpoints;
    ObservableHashSet<int> completedTutorials;

    /// Emptied by the first resume after a sitting has lasted the configured time.
    ShownConversations sessionTutorialConversations;
    HashSet<int> sessionTutorialCheckpoints;
    /// These two are absent until loaded.
    std::optional<ShownConversations> storedTutorialConversations;
    std::optional<Checkpoints> storedTutorialCheckpoints;
    /// Null until the first game state.
    Handle<BaseUserKeyValueStorage> persistentKeyValueStorage;

private:
    using TrackUpdate = Dictionary<int, Ref<UserTutorialStage>>;
    using Update = Dictionary<int, std::optional<TrackUpdate>>;

    /// A merge, in which null removes a track or a record.
    void ProcessUpdatedTutorials(const std::optional<Update>& update);
    void MergeTrack(int track, const TrackUpdate& update);
    void OnStageCompleted(int track, int stage);
    /// Reports again one completed stage whose record the server has lost.
    void SanityCheckTutorials() const;

    /// Whether the stage is completed or comes next.
    bool IsReached(int track, int stage) const { return stage <= int64_t{currentTutorialStage.Get(track)} + 1; }
    bool IsTrackUnderWay(int track) const;
    HashSet<int> ReachedCheckpointIds() const;
    void LoadTutorialConversations();
    void LoadStoredTutorialCheckpoints();
    void OnResume();

    DateTime resetConversationDate;
};

} // namespace Pellory
