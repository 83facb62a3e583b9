#include "game/common/scenes/scene_transition_controller.h"
#include "game/story/model/conversations/conversation_store.h"
#include "game/story/scene/conversation_overlay_controller.h"
#include "tests/journeys/journey_fixture.h"
#include "ui/assets/asset_manager.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

class ConversationOverlayTest : public JourneyTest {
protected:
    void SetUp() override {
        JourneyTest::SetUp();
        AssetManager::LoadScene(SceneTransitionController::NarrativeSceneAddress, LoadSceneMode::Additive);
        RunFrames(2);
    }

    static Handle<ConversationOverlayController> Overlay() {
        return SceneManager::FindComponent<ConversationOverlayController>(Inactive::Include);
    }
    static bool IsShown() { return Overlay()->Node().IsActiveInHierarchy(); }
    static ConversationStore& Store() { return ConversationStore::Instance(); }
};

TEST_F(ConversationOverlayTest, TwoHeroesTakeTurns) {
    EXPECT_FALSE(IsShown());
    Receive(R"({"transient_conversations": [{"conversation": {"stages": [
        {"character_name": "Mabel", "character_asset": "Heroes/Mabel/Closeup", "stage_message": "Hello, {username}. This is <b>our</b> door!"},
        {"character_name": "Otto", "character_asset": "Heroes/Otto/Closeup", "stage_message": "And our dust.", "on_right": true}]}}]})");
    player.WaitFor("Mabel");
    player.Advance(1);
    player.SaveScreenshot("conversation_left");
    player.Tap("Conversation");
    player.WaitFor("Otto");
    player.Advance(1);
    player.SaveScreenshot("conversation_right");
    player.Tap("Conversation");
    player.Advance(1);
    EXPECT_FALSE(IsShown());
    EXPECT_TRUE(Store().transientConversations.IsEmpty());
}

} // namespace
} // namespace Pellory
