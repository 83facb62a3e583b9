#include "game/story/model/conversations/conversation_adapter.h"

#include "game/common/rewards/reward_service.h"
#include "game/story/model/conversations/conversation_api.h"
#include "game/story/model/conversations/conversation_store.h"
#include "game/story/scene/conversation_overlay_controller.h"
#include "net/remote_client_utility.h"

namespace Pellory {

void AbstractConversationInstanceAdapter::PreComplete(const Handle<Component>&, const ValueList&, Completion<> complete,
                                                      Completion<>) {
    complete();
}

const DefinedConversationAdapter::Stages& DefinedConversationAdapter::GetStageAdapters() {
    if (stages.empty()) {
        for (const Ref<ConversationStage>& stage : conversation->stages)
            stages.push_back(New<ConversationStageAdapter>(stage));
    }
    return stages;
}

bool DefinedConversationAdapter::CanStart(const Categories& active) const {
    const Ref<Conversation> defined = conversation.As<Conversation>();
    if (!defined || defined->triggerMode != Conversation::TriggerMode::MANUAL)
        return true;
    return defined->triggerCategory && active.Contains(*defined->triggerCategory);
}

void UserConversationAdapter::PostComplete(const Handle<Component>& caller) {
    BaseConversationInstanceAdapter::PostComplete(caller);
    const auto overlay = caller ? caller->GetComponentInParent<ConversationOverlayController>() : nullptr;
    const auto reveal = [overlay](const Ref<RewardCollectingPacket>& answer) {
        if (!answer || answer->collectedRewards.empty())
            return;
        // The next conversation would hide them.
        if (overlay)
            overlay->PauseConversation();
        const auto goOn = [overlay] {
            if (overlay)
                overlay->ResumeConversation();
        };
        if (!RewardService::RevealRewards(answer->collectedRewards, RewardRevealType::REWARD_SUMMARY, {}, goOn))
            goOn();
    };
    ConversationAPI::CompleteConversation(conversation.Cast<Conversation>()->id, reveal,
                                          RemoteClientUtility::GetDefaultFailureCallback(), true);
}

void UserTransientConversationAdapter::PostComplete(const Handle<Component>&) {
    ConversationStore::Instance().RemoveTransientConversation(this);
}

} // namespace Pellory
