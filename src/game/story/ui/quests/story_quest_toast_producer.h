#pragma once

#include "game/common/toasts/toast_producer.h"
#include "runtime/dictionary.h"
#include "runtime/hash_set.h"
#include "runtime/namespaces.h"

namespace Pellory {

struct StoryQuestInstance;

/// Shows a toast when the player can complete a stage that consists of tasks, and when a quest is completed whose last
/// stage consists of tasks. Stages and quests that were already done when the game began get no toast.
class StoryQuestToastProducer final : public AbstractToastProducer {
public:
    void StartProducing() override;

private:
    void InitializeProducedIds();
    void ProduceToastForStoryQuestInstance(const Dictionary<int64_t, Ref<StoryQuestInstance>>& previousInstances);
    void ProduceToastForStoryQuestStageInstance();

    HashSet<int64_t> producedStoryQuestInstanceIds;
    HashSet<int64_t> producedStoryQuestStageInstanceIds;
};

} // namespace Pellory
