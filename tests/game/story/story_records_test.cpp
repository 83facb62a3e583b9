/*
 * Story records are read from JSON, and the tests check which class, fields and null entries come
 * out, and when two records count as equal. Most of them go through a helper that also writes the
 * record and reads it again, so that a loss in either direction shows. The last test instead puts
 * freshly read records into a hash set and looks them up there.
 */
#include "game/story/records/conversation_instance.h"
#include "game/story/records/story_quest_stage.h"
#include "game/story/records/story_quest_state.h"
#include "runtime/fields.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

// Reads, writes and reads again through the static type T. If writing dropped a field or the
// concrete class, the final record would lack it.
template <class T>
Ref<T> ReadWriteAndRead(std::string_view json) {
    return FromJson<Ref<T>>(ToJson(FromJson<Ref<T>>(json)));
}

TEST(StoryQuestStage, KeepsTheClassThatItsTypeNames) {
    // An exact type name selects the subclass. In the third case "stageType" wins over
    // "stage_type". A name in the wrong case, a null or a missing type gives the plain base class
    // instead of a failure.
    const std::pair<const char*, const std::type_info&> cases[] = {
        {R"({"stage_type": "TASK"})", typeid(StoryQuestTaskStage)},
        {R"({"stage_type": "DIALOGUE"})", typeid(StoryQuestDialogueStage)},
        {R"({"stageType": "CHOICE", "stage_type": "TASK"})", typeid(StoryQuestChoiceStage)},
        {R"({"stage_type": "task"})", typeid(StoryQuestStage)},
        {R"({"stage_type": null})", typeid(StoryQuestStage)},
        {"{}", typeid(StoryQuestStage)},
    };
    for (const auto& [json, kind] : cases) {
        const auto stage = ReadWriteAndRead<StoryQuestStage>(json);
        // For a reference to a polymorphic class, typeid yields the class of the actual object.
        // Applied to the Ref itself, it would only name the handle type.
        const StoryQuestStage& record = *stage;
        EXPECT_EQ(typeid(record), kind) << json;
    }
}

TEST(StoryQuestGameState, ADeletedRowStaysDistinctFromAnEmptyOne) {
    // A null entry marks a row as deleted and must still be null after writing, whereas {} is a
    // record that merely has no content.
    const auto state = ReadWriteAndRead<StoryQuestGameState>(
        R"({"instances": {"17": null}, "stage_instance_progressions": {"1": null, "2": {}}})");
    EXPECT_FALSE(state->instances.At(17));
    EXPECT_FALSE(state->stageInstanceProgressions.At(1));
    EXPECT_TRUE(state->stageInstanceProgressions.At(2));
}

TEST(ConversationInstance, KeepsItsDefinitionAsItsOwnClass) {
    const char* json = R"({"id": 1, "conversation": {"id": 5, "trigger_mode": "MANUAL", "trigger_category": 2,
                           "stages": [{"stage_message": "Hello"}]}})";
    const Ref<Conversation> conversation = ReadWriteAndRead<UserConversation>(json)->ConcreteConversation();
    EXPECT_EQ(conversation->triggerMode, Conversation::TriggerMode::MANUAL);
    EXPECT_EQ(conversation->triggerCategory, Conversation::TriggerCategory::PVE);
    EXPECT_EQ(conversation->stages.at(0)->stageMessage, "Hello");
    // The same JSON can be read as a raid conversation, because the requested class decides here,
    // not the content.
    EXPECT_EQ(ReadWriteAndRead<UserRaidConversation>(json)->GetRaidConversation()->id, 5);
}

TEST(ConversationInstance, PersistentOnesAreEqualByClassAndConversation) {
    const char* json = R"({"id": 1, "conversation": {"id": 5}})";
    // Both records come from the same JSON, so only their classes tell them apart.
    const HashSet<Ref<BaseConversationInstance>> held{FromJson<Ref<UserConversation>>(json),
                                                      FromJson<Ref<UserTransientConversation>>(json)};
    // The instance id plays no part: id 2 is found because the conversation is 5 again, and id 1
    // with conversation 6 is not.
    EXPECT_TRUE(held.Contains(FromJson<Ref<UserConversation>>(R"({"id": 2, "conversation": {"id": 5}})")));
    EXPECT_FALSE(held.Contains(FromJson<Ref<UserConversation>>(R"({"id": 1, "conversation": {"id": 6}})")));
    EXPECT_FALSE(held.Contains(FromJson<Ref<UserRaidConversation>>(json)));
    // An equal transient record was put into the set, yet a second one read from the same JSON is
    // not found. Equal content is not enough for this class.
    EXPECT_FALSE(held.Contains(FromJson<Ref<UserTransientConversation>>(json)));
}

} // namespace
} // namespace Pellory
