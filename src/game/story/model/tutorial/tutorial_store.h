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

/// The player's progress in the tutorial. The server stores the completed stages. The device stores the conversations
/// that were shown, and some of the reached checkpoints. `TutorialService` records both.
class TutorialStore : public BaseStore<TutorialStore> {
public:
    using TrackRecords = ObservableDictionary<int, Ref<UserTutorialStage>>;
    /// Maps each track of the tutorial, and then each stage of the track, to the sub-steps whose conversations were
    /// shown.
    using ShownConversations = Dictionary<int, Dictionary<int, std::vector<int>>>;
    /// Maps the id of each reached checkpoint to the time when it expires. Null means never.
    using Checkpoints = Dictionary<int, std::optional<int64_t>>;

    static constexpr const char* KEY_COMPLETED_TUTORIAL_CONVERSATION_DICTIONARY = "tutorial_conversation_dictionary";
    static constexpr const char* KEY_STORED_TUTORIAL_CHECKPOINTS_DICT = "tutorial_checkpoints_dict";

    TutorialStore();

    /// Returns null if the track has no such stage.
    static Ref<TutorialStage> FindStage(int track, int stage);

    void OnGameStateUpdate(const GameState& gameState);

    /// Loads the checkpoints and conversations that are stored on the device. Does nothing before the login, or if they
    /// have already been loaded.
    void LoadStoredProgressOnce();

    ObservableDictionary<int, Ref<TrackRecords>> userTutorials;
    /// The tutorial has several tracks, which are independent series of stages. Maps the number of each track to the
    /// highest stage that the player has completed. This stage never decreases.
    ObservableDictionary<int, int> currentTutorialStage;
    /// The ids of the checkpoints that are stored on the device, and of those in `sessionTutorialCheckpoints`.
    ObservableList<int> tutorialCheckpoints;
    ObservableHashSet<int> completedTutorials;

    /// The conversations that were shown in this session. A new session begins when the game resumes and the last
    /// session has lasted longer than `tutorialSessionDuration`.
    ShownConversations sessionTutorialConversations;
    HashSet<int> sessionTutorialCheckpoints;
    /// This and the next field contain the conversations and checkpoints that are stored on the device. They are null
    /// until they have been loaded.
    std::optional<ShownConversations> storedTutorialConversations;
    std::optional<Checkpoints> storedTutorialCheckpoints;
    /// The storage on the device. Null until the first game state has arrived.
    Handle<BaseUserKeyValueStorage> persistentKeyValueStorage;

private:
    using TrackUpdate = Dictionary<int, Ref<UserTutorialStage>>;
    using Update = Dictionary<int, std::optional<TrackUpdate>>;

    /// Merges the received changes into the player's stages. Null removes a track or a stage.
    void ProcessUpdatedTutorials(const std::optional<Update>& update);
    void MergeTrack(int track, const TrackUpdate& update);
    void OnStageCompleted(int track, int stage);
    /// Reports a completed stage again if the server has no record of it. Reports only one stage at a time.
    void ReportNextMissingStage() const;

    /// Whether the player has completed the stage, or must complete it next.
    bool IsReached(int track, int stage) const { return stage <= int64_t{currentTutorialStage.Get(track)} + 1; }
    bool HasReachedTrack(int track) const;
    /// Returns the ids of the checkpoints in all stages for which `IsReached` returns true. Leaves out those that are
    /// never stored on the device.
    HashSet<int> ReachableCheckpointIds() const;
    void LoadTutorialConversations();
    void LoadStoredTutorialCheckpoints();
    void OnResume();

    DateTime sessionStart;
};

} // namespace Pellory
