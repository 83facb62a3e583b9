/*
 * Builds tutorial trigger and hook records from JSON or from dictionaries and checks how they are
 * stored, compared and evaluated. The type number in the input decides which parameters a record
 * holds, so the first two tests go through groups of type numbers with one shared template. The
 * later tests cover what is built on that: matching triggers against the active ones, unknown
 * types, two spellings of the type key, and the validity and equality of navigation hooks. The
 * tests share no state, so their order doesn't matter.
 */
#include "game/story/records/tutorial_hook.h"
#include "game/story/records/tutorial_stage.h"
#include "runtime/fields.h"
#include "tests/game/harness/writable.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using enum TutorialTriggerType;

Ref<TutorialTrigger> Trigger(std::string_view json) {
    return FromJson<Ref<TutorialTrigger>>(json);
}

Ref<TutorialHook> Hook(std::string_view json) {
    return FromJson<Ref<TutorialHook>>(json);
}

/// Checks that each parameter is kept when a record is written and read, and that records with different parameters
/// aren't equal.
template <class T>
void ExpectKeptAndCompared(std::string_view typeKey, std::vector<int> types, const DictionaryRef& parameters) {
    // The record with only a type is the yardstick: it must survive the round trip itself, and
    // then each record with one added parameter must differ from it.
    for (const int type : types) {
        const auto bare = FromValue<Ref<T>>(DictionaryRef{{std::string(typeKey), type}});
        EXPECT_TRUE(AreEqual(bare, FromJson<Ref<T>>(ToJson(bare)))) << type;
        for (const auto& [key, value] : parameters) {
            // Adds one parameter at a time, so a key that this type drops or leaves out of its
            // comparison can't hide behind another key that works.
            const auto record = FromValue<Ref<T>>(DictionaryRef{{std::string(typeKey), type}, {key, value}});
            EXPECT_EQ(ToValue(FromJson<Ref<T>>(ToJson(record))).Get(key), value) << type;
            EXPECT_FALSE(AreEqual(record, bare)) << type << ' ' << key;
        }
    }
}

TEST(TutorialTrigger, EachTypeKeepsAndComparesItsParameters) {
    const auto check = [](auto... arguments) { ExpectKeptAndCompared<TutorialTrigger>("trigger_type", arguments...); };
    check(std::vector{1000, 2002, 2003, 2006}, DictionaryRef{{"str_parameter", "door"}});
    // The value 1 << 40 needs more than 32 bits. If a record narrowed it to 32 bits, it would come
    // back as 0 and the check would fail.
    check(std::vector{2000}, DictionaryRef{{"int_parameter1", 1}, {"int_parameter2", int64_t{1} << 40}});
    check(std::vector{2001, 2005, 2007, 2008, 2009, 3000}, DictionaryRef{{"int_parameter", int64_t{1} << 40}});
    check(std::vector{2004}, DictionaryRef{{"json_parameter", DictionaryRef{{"name", "map"}}}});
}

TEST(TutorialHook, EachTypeKeepsAndComparesItsParameters) {
    const auto check = [](auto... arguments) { ExpectKeptAndCompared<TutorialHook>("hook_type", arguments...); };
    check(std::vector{2002}, DictionaryRef{{"str_parameter", "door"}});
    // An expiry of 0 minutes must differ from no expiry at all, so the field can't use 0 to mean
    // that it is missing.
    check(std::vector{3000}, DictionaryRef{{"int_parameter1", 1}, {"int_parameter2", 1}, {"expire_after_minutes", 0}});
    check(std::vector{3002, 3003, 5102}, DictionaryRef{{"int_parameter", 7}});
    check(std::vector{6001}, DictionaryRef{{"json_parameter", DictionaryRef{{"name", "map"}}}});
}

TEST(TutorialTrigger, IsSatisfiedByAnEqualActiveOneUnlessInverted) {
    // The active name "Map " has a capital and a trailing space, yet the name "map" below must
    // match it.
    const ActiveTutorialTriggers active{
        New<IntTutorialTrigger>(STORE_PURCHASE_TRIGGER, 3),
        New<JSONTutorialTrigger>(NAVIGATION_COMPLETION_TRIGGER, DictionaryRef{{"name", "Map "}, {"id", 5}}),
        New<TutorialTrigger>(UI_TRIGGER)};
    // Purchase 3 is active, so its inverted trigger fails, while the inverted trigger for 4
    // passes. In JSON parameters the order of keys is irrelevant, but 5, "5" and 5.0 are different
    // values, and a missing key prevents a match.
    const std::pair<const char*, bool> cases[] = {
        {R"({"trigger_type": 2005, "int_parameter": 3, "ignore_compatibility": true})", true},
        {R"({"trigger_type": 2005, "int_parameter": 3, "inverted": true})", false},
        {R"({"trigger_type": 2005, "int_parameter": 4, "inverted": true})", true},
        {R"({"trigger_type": 2004, "json_parameter": {"id": 5, "name": "map"}})", true},
        {R"({"trigger_type": 2004, "json_parameter": {"id": "5", "name": "map"}})", false},
        {R"({"trigger_type": 2004, "json_parameter": {"id": 5.0, "name": "map"}})", false},
        {R"({"trigger_type": 2004, "json_parameter": {"name": "map"}})", false},
        {R"({"trigger_type": 1000})", false},
    };
    for (const auto& [json, satisfied] : cases)
        EXPECT_EQ(TutorialTriggerExtension::IsSatisfied(Trigger(json), active), satisfied) << json;
}

TEST(TutorialSubStep, AnUnknownTriggerIsMetButIncompatibleUnlessExcused) {
    const auto step = FromJson<TutorialSubStep>(R"({"triggers": [{"trigger_type": 4242}, {"trigger_type": 1}]})");
    // With nothing active, the known trigger of type 1 fails the step. Once that one is active the
    // step passes, so type 4242 doesn't hold it back.
    EXPECT_FALSE(TutorialSubStepExtension::AreTriggersMet(step, {}));
    EXPECT_TRUE(TutorialSubStepExtension::AreTriggersMet(step, {New<TutorialTrigger>(INITIAL_TRIGGER)}));
    EXPECT_FALSE(TutorialSubStepExtension::IsCompatible(step));
    // The first trigger is the one of type 4242. Its flag alone makes the step compatible.
    Writable(*step.triggers.front()).ignoreCompatibility = true;
    EXPECT_TRUE(TutorialSubStepExtension::IsCompatible(step));
}

TEST(TutorialHook, TheCamelCaseTypeWins) {
    const Ref<TutorialHook> hook = Hook(R"({"hookType": 3100, "hook_type": 2002})");
    EXPECT_EQ(hook->hookType, TutorialHookType::ENABLE_TUTORIAL_HTTP_HEADER);
    // Type 2002 would give a hook with a string parameter, so this shows that the class, too,
    // follows the camel case key.
    EXPECT_FALSE(hook.Is<StringTutorialHook>());
}

TEST(TutorialHook, ANavigationNeedsATargetAndEqualsOnlyItself) {
    // An empty dictionary counts as a target, a missing one doesn't. Two hooks read from the same
    // text each have their own dictionary and aren't equal.
    const char* json = R"({"hook_type": 6001, "json_parameter": {}})";
    const Ref<TutorialHook> hook = Hook(json);
    EXPECT_TRUE(hook->IsValid());
    EXPECT_TRUE(hook->Equals(*hook));
    EXPECT_FALSE(hook->Equals(*Hook(json)));
    EXPECT_FALSE(Hook(R"({"hook_type": 6001})")->IsValid());
}

} // namespace
} // namespace Pellory
