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

/// A fact about the game that a tutorial step waits for. Triggers are equal when their class, type
/// and parameters are; the two flags take no part.
struct TutorialTrigger : SharedRecord {
    using TriggerType = TutorialTriggerType;

    explicit TutorialTrigger(TriggerType type = {}) : triggerType(type) {}

    /// A trigger of the class that goes with the type, with its parameters empty.
    static Draft<TutorialTrigger> GetTriggerObject(TriggerType type);

    TriggerType triggerType;
    /// Satisfied while it is absent instead of present.
    bool inverted = false;
    /// An unknown type does not keep its stage from running.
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

/// Its texts match whatever their case and the white space around them.
struct JSONTutorialTrigger : TutorialTrigger {
    explicit JSONTutorialTrigger(TriggerType type = {}, const ValueDictionary& parameter = {})
        : TutorialTrigger(type), jsonParameter(parameter) {}

    ValueDictionary jsonParameter;

    bool Equals(const Object& other) const override;

    static void Describe(Fields<JSONTutorialTrigger>& fields);
};

/// The triggers that hold at present.
using ActiveTutorialTriggers = HashSet<Ref<TutorialTrigger>>;

class TutorialTriggerExtension {
public:
    /// This client does not know its type.
    static bool ShouldIgnore(const TutorialTrigger& trigger) { return !IsDefined(trigger.triggerType); }
    static bool IsCompatible(const TutorialTrigger& trigger);
    static bool IsSatisfied(const Ref<TutorialTrigger>& trigger, const ActiveTutorialTriggers& active);
};

} // namespace Pellory
