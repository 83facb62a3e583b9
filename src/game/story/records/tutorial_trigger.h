#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/hash_set.h"
#include "runtime/value.h"

namespace Pellory {

NAMED_ENUM(TutorialTriggerType, INITIAL_TRIGGER = 1, UI_TRIGGER = 1000, TIMER_TRIGGER = 2000, HOME_HERO_TRIGGER = 2001,
           USER_MARCH_TRIGGER = 2002, EQUIPMENT_SLOT_EQUIPPED_TRIGGER = 2003, NAVIGATION_COMPLETION_TRIGGER = 2004,
           STORE_PURCHASE_TRIGGER = 2005, EQUIPMENT_SLOT_EQUIPPABLE_TRIGGER = 2006,
           STORY_QUEST_COMPLETABLE_TRIGGER = 2007, COMPETITION_COMPLETABLE_TRIGGER = 2008,
           STORY_QUEST_CHOICE_MADE = 2009, TUTORIAL_CHECKPOINT_TRIGGER = 3000);

/// A fact about the game that a tutorial stage or sub-step waits for. Two triggers are equal if their class, type and
/// parameters are, even if `inverted` or `ignoreCompatibility` differ.
struct TutorialTrigger : SharedRecord {
    using TriggerType = TutorialTriggerType;

    explicit TutorialTrigger(TriggerType type = {}) : triggerType(type) {}

    /// Creates a trigger of the class that belongs to this type. Its parameters are empty.
    static Draft<TutorialTrigger> GetTriggerObject(TriggerType type);

    TriggerType triggerType;
    /// Inverts the trigger, so that it is satisfied only while it isn't among the active triggers.
    bool inverted = false;
    /// Whether the stage counts as compatible even if this client doesn't know the trigger's type.
    bool ignoreCompatibility = false;

    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override;

    static void Describe(Fields<TutorialTrigger>& fields);
};

struct IntTutorialTrigger : TutorialTrigger {
    explicit IntTutorialTrigger(TriggerType type = {}, int64_t parameter = 0)
        : TutorialTrigger(type), intParameter(parameter) {}

    int64_t intParameter = 0;

    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override;

    static void Describe(Fields<IntTutorialTrigger>& fields);
};

struct TwoIntTutorialTrigger : TutorialTrigger {
    explicit TwoIntTutorialTrigger(TriggerType type = {}, int first = 0, int64_t second = 0)
        : TutorialTrigger(type), intParameter1(first), intParameter2(second) {}

    int intParameter1 = 0;
    int64_t intParameter2 = 0;

    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override;

    static void Describe(Fields<TwoIntTutorialTrigger>& fields);
};

struct StringTutorialTrigger : TutorialTrigger {
    explicit StringTutorialTrigger(TriggerType type = {}, std::string parameter = {})
        : TutorialTrigger(type), strParameter(std::move(parameter)) {}

    std::string strParameter;

    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override;

    static void Describe(Fields<StringTutorialTrigger>& fields);
};

/// A trigger with a JSON parameter. When two parameters are compared, their texts may differ in upper and lower case,
/// and in white space at both ends.
struct JSONTutorialTrigger : TutorialTrigger {
    explicit JSONTutorialTrigger(TriggerType type = {}, const DictionaryRef& parameter = {})
        : TutorialTrigger(type), jsonParameter(parameter) {}

    SharedDictionary jsonParameter;

    bool Equals(const Object& other) const override;

    static void Describe(Fields<JSONTutorialTrigger>& fields);
};

/// The triggers that describe what is true in the game at present, for example that a certain view is open.
using ActiveTutorialTriggers = HashSet<Ref<TutorialTrigger>>;

class TutorialTriggerExtension {
public:
    /// Whether this client doesn't know the trigger's type.
    static bool ShouldIgnore(const TutorialTrigger& trigger) { return !IsDefined(trigger.triggerType); }
    static bool IsCompatible(const TutorialTrigger& trigger);
    static bool IsSatisfied(const Ref<TutorialTrigger>& trigger, const ActiveTutorialTriggers& active);
};

} // namespace Pellory
