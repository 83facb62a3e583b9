#pragma once

#include "game/common/toasts/toast_producer.h"
#include "runtime/dictionary.h"
#include "runtime/hash_set.h"
#include "runtime/namespaces.h"

namespace Pellory {

struct StoryQuestInstance;

/// Tells the player, once each, of a stage whose tasks are done and of a quest that such a stage has
/// completed. What is done already when it starts goes unmentioned.
class StoryQuestToastProducer final : public AbstractToastProducer {
public:
    void StartProducing() override;

private:
    void InitializeProducedIds();
    void ProduceToastForStoryQuestInstance(const Dictionary<int64_t, Ref<StoryQuestInstance>>& diff);
    void ProduceToastForStoryQuestStageInstance();

    HashSet<int64_t> producedStoryQuestInstanceIds;
    HashSet<int64_t> producedStoryQuestStageInstanceIds;
};

} // namespace Pellory
