/*
 * Creates tutorial triggers in the class that fits their type, and defines when two triggers are
 * the same. A trigger in a stage's definition and the one that is currently active are separate
 * objects, so `IsSatisfied` depends on `Equals` and `GetHashCode` to match them by class, type and
 * parameters. Records that are read go through `ChooseTrigger` to `GetTriggerObject`, which is
 * also open to other code.
 */
#include "game/story/records/tutorial_trigger.h"

#include "game/story/records/type_tag.h"
#include "runtime/fields.h"
#include "runtime/text.h"

namespace Pellory {
namespace {

Ref<TutorialTrigger> ChooseTrigger(const DictionaryRef& data, ReadContext& context) {
    return TutorialTrigger::GetTriggerObject(
        TypeTag::Find<TutorialTriggerType>(data, "triggerType", "trigger_type", context));
}

bool ParametersMatch(const Value& a, const Value& b) {
    // Case and surrounding spaces don't matter for text, so "Shop " matches "shop".
    if (a.IsText() && b.IsText())
        return EqualsIgnoreCase(Trim(a.AsText()), Trim(b.AsText()));
    // Lists and dictionaries only match if they are the same object. The same content isn't enough.
    if (a.IsList() && b.IsList())
        return a.AsList().IsSameAs(b.AsList());
    if (a.IsDictionary() && b.IsDictionary())
        return a.AsDictionary().IsSameAs(b.AsDictionary());
    // An integer doesn't match a floating-point number, although `==` may consider them equal.
    return a.IsInteger() == b.IsInteger() && a == b;
}

} // namespace

// Two triggers can only be equal if they have the same class, so a trigger built in another class
// than the one chosen here wouldn't match one that was read from data. Types without a case,
// including unknown ones, get the base class, which has no parameter to compare.
Draft<TutorialTrigger> TutorialTrigger::GetTriggerObject(TriggerType type) {
    switch (type) {
    case TriggerType::UI_TRIGGER:
    case TriggerType::USER_MARCH_TRIGGER:
    case TriggerType::EQUIPMENT_SLOT_EQUIPPED_TRIGGER:
    case TriggerType::EQUIPMENT_SLOT_EQUIPPABLE_TRIGGER: return New<StringTutorialTrigger>(type);
    case TriggerType::TIMER_TRIGGER: return New<TwoIntTutorialTrigger>(type);
    case TriggerType::HOME_HERO_TRIGGER:
    case TriggerType::STORE_PURCHASE_TRIGGER:
    case TriggerType::STORY_QUEST_COMPLETABLE_TRIGGER:
    case TriggerType::COMPETITION_COMPLETABLE_TRIGGER:
    case TriggerType::STORY_QUEST_CHOICE_MADE:
    case TriggerType::TUTORIAL_CHECKPOINT_TRIGGER: return New<IntTutorialTrigger>(type);
    case TriggerType::NAVIGATION_COMPLETION_TRIGGER: return New<JSONTutorialTrigger>(type);
    default: return New<TutorialTrigger>(type);
    }
}

// `inverted` and `ignoreCompatibility` are left out on purpose of the lookup in `IsSatisfied`: an
// inverted trigger must still find its active counterpart, which may not be inverted.
bool TutorialTrigger::Equals(const Object& other) const {
    return typeid(*this) == typeid(other) && triggerType == static_cast<const TutorialTrigger&>(other).triggerType;
}

int32_t TutorialTrigger::GetHashCode() const {
    return CombineHashes(triggerType);
}

void TutorialTrigger::Describe(Fields<TutorialTrigger>& fields) {
    fields.Add<TypeTag>("trigger_type", &TutorialTrigger::triggerType)
        .Add("inverted", &TutorialTrigger::inverted)
        .Add("ignore_compatibility", &TutorialTrigger::ignoreCompatibility)
        .Alias<TypeTag>("triggerType", &TutorialTrigger::triggerType)
        .ChooseAmong<IntTutorialTrigger, TwoIntTutorialTrigger, StringTutorialTrigger, JSONTutorialTrigger>(
            ChooseTrigger);
}

// `HOME_HERO_TRIGGER` with 12 and `STORE_PURCHASE_TRIGGER` with 12 share this class, but the base
// check tells them apart by type.
bool IntTutorialTrigger::Equals(const Object& other) const {
    return TutorialTrigger::Equals(other) && intParameter == static_cast<const IntTutorialTrigger&>(other).intParameter;
}

// The hash may contain only what `Equals` compares. If `inverted` were added, equal triggers could
// get different hashes and a lookup could miss them.
int32_t IntTutorialTrigger::GetHashCode() const {
    return CombineHashes(triggerType, intParameter);
}

void IntTutorialTrigger::Describe(Fields<IntTutorialTrigger>& fields) {
    fields.Inherit<TutorialTrigger>().Add("int_parameter", &IntTutorialTrigger::intParameter);
}

// The order of the parameters counts: 5 and 10 don't equal 10 and 5.
bool TwoIntTutorialTrigger::Equals(const Object& other) const {
    if (!TutorialTrigger::Equals(other))
        return false;
    const auto& that = static_cast<const TwoIntTutorialTrigger&>(other);
    return intParameter1 == that.intParameter1 && intParameter2 == that.intParameter2;
}

int32_t TwoIntTutorialTrigger::GetHashCode() const {
    return CombineHashes(triggerType, intParameter1, intParameter2);
}

void TwoIntTutorialTrigger::Describe(Fields<TwoIntTutorialTrigger>& fields) {
    fields.Inherit<TutorialTrigger>()
        .Add("int_parameter1", &TwoIntTutorialTrigger::intParameter1)
        .Add("int_parameter2", &TwoIntTutorialTrigger::intParameter2);
}

// The text is compared with `==`, without the trimming and the disregard for case that
// `ParametersMatch` applies to values in a dictionary.
bool StringTutorialTrigger::Equals(const Object& other) const {
    return TutorialTrigger::Equals(other) &&
           strParameter == static_cast<const StringTutorialTrigger&>(other).strParameter;
}

int32_t StringTutorialTrigger::GetHashCode() const {
    return CombineHashes(triggerType, strParameter);
}

void StringTutorialTrigger::Describe(Fields<StringTutorialTrigger>& fields) {
    fields.Inherit<TutorialTrigger>().Add("str_parameter", &StringTutorialTrigger::strParameter);
}

// Compares the entries one by one, so two separate dictionaries can be equal, unlike in
// `JSONTutorialHook`. The order of the entries doesn't matter, because each key is looked up.
bool JSONTutorialTrigger::Equals(const Object& other) const {
    if (!TutorialTrigger::Equals(other))
        return false;
    const SharedDictionary& theirs = static_cast<const JSONTutorialTrigger&>(other).jsonParameter;
    for (const auto& [key, value] : jsonParameter) {
        if (!theirs.Contains(key) || !ParametersMatch(value, theirs.Get(key)))
            return false;
    }
    // The loop only shows that each of this trigger's entries has a match. With one entry here and
    // the same entry plus another in `theirs`, it finds no difference, but the counts 1 and 2 do.
    // Two empty dictionaries are equal.
    return jsonParameter.Count() == theirs.Count();
}

void JSONTutorialTrigger::Describe(Fields<JSONTutorialTrigger>& fields) {
    fields.Inherit<TutorialTrigger>().Add("json_parameter", &JSONTutorialTrigger::jsonParameter);
}

// The flag matters just for triggers that `ShouldIgnore` picks out; the others are compatible
// without it.
bool TutorialTriggerExtension::IsCompatible(const TutorialTrigger& trigger) {
    return trigger.ignoreCompatibility || !ShouldIgnore(trigger);
}

// `!=` flips the result for inverted triggers. If the trigger is active, a normal one gives true
// and an inverted one false; if it isn't active, it is the other way round. `trigger` must not be
// null, which `CanStart` checks before the call.
bool TutorialTriggerExtension::IsSatisfied(const Ref<TutorialTrigger>& trigger, const ActiveTutorialTriggers& active) {
    return active.Contains(trigger) != trigger->inverted;
}

} // namespace Pellory
