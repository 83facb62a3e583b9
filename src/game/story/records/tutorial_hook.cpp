/*
 * Creates each tutorial hook in the class that fits its type, and compares hooks. When a record is
 * read, `ChooseHook` finds the type in the raw data and `NewHook` picks the class, whose
 * `Describe` adds its own parameter to the inherited fields. The `Equals` methods of the
 * subclasses call the base version first, because its class check is what makes their casts valid.
 */
#include "game/story/records/tutorial_hook.h"

#include "game/story/records/type_tag.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

// Types without a parameter, such as `FORCE_NAME_CHANGE`, and numbers that the enum doesn't name
// both get the plain base class. An unknown type therefore still yields a hook, and `IsCompatible`
// can judge it later. The subclasses returned here are the ones listed in `ChooseAmong`.
Draft<TutorialHook> NewHook(TutorialHookType type) {
    switch (type) {
    case TutorialHookType::HIGHLIGHT_GAMEOBJECT: return New<StringTutorialHook>();
    case TutorialHookType::SET_TUTORIAL_CHECKPOINT: return New<TutorialCheckpointHook>();
    case TutorialHookType::CLEAR_TUTORIAL_TRIGGER_TYPE:
    case TutorialHookType::START_STORY_QUEST:
    case TutorialHookType::FORCE_SELECT_AVATAR: return New<IntTutorialHook>();
    case TutorialHookType::NAVIGATION: return New<JSONTutorialHook>();
    default: return New<TutorialHook>();
    }
}

Ref<TutorialHook> ChooseHook(const DictionaryRef& data, ReadContext& context) {
    const auto type = TypeTag::Find<TutorialHookType>(data, "hookType", "hook_type", context);
    const auto hook = NewHook(type);
    // `NewHook` uses the type just to pick the class. Until this line, `hookType` is 0, which is
    // none of the named types.
    hook->hookType = type;
    return hook;
}

} // namespace

// `typeid` compares the actual classes, so a base object never equals a subclass object. The
// timing isn't compared: two hooks that differ only in `delay` or `startSubStep` are equal.
bool TutorialHook::Equals(const Object& other) const {
    return typeid(*this) == typeid(other) && hookType == static_cast<const TutorialHook&>(other).hookType;
}

int32_t TutorialHook::GetHashCode() const {
    // The subclasses use this hash as well, although it ignores their parameters. The sets of hooks are so small that
    // collisions don't matter.
    return CombineHashes(hookType);
}

// The type is registered under `hook_type` and `hookType`, the same two names that `ChooseHook`
// searches for.
void TutorialHook::Describe(Fields<TutorialHook>& fields) {
    fields.Add<TypeTag>("hook_type", &TutorialHook::hookType)
        .Add("start_sub_step", &TutorialHook::startSubStep)
        .Add("end_sub_step", &TutorialHook::endSubStep)
        .Add("delay", &TutorialHook::delay)
        .Add("description", &TutorialHook::description)
        .Add("ignore_compatibility", &TutorialHook::ignoreCompatibility)
        .Alias<TypeTag>("hookType", &TutorialHook::hookType)
        .ChooseAmong<IntTutorialHook, StringTutorialHook, JSONTutorialHook, TutorialCheckpointHook>(ChooseHook);
}

// The type still matters within one class: `START_STORY_QUEST` with 5 and `FORCE_SELECT_AVATAR`
// with 5 are both `IntTutorialHook`, but they aren't equal.
bool IntTutorialHook::Equals(const Object& other) const {
    return TutorialHook::Equals(other) && intParameter == static_cast<const IntTutorialHook&>(other).intParameter;
}

void IntTutorialHook::Describe(Fields<IntTutorialHook>& fields) {
    fields.Inherit<TutorialHook>().Add("int_parameter", &IntTutorialHook::intParameter);
}

// Two hooks without a text are equal, but a missing text differs from an empty one.
bool StringTutorialHook::Equals(const Object& other) const {
    return TutorialHook::Equals(other) && strParameter == static_cast<const StringTutorialHook&>(other).strParameter;
}

void StringTutorialHook::Describe(Fields<StringTutorialHook>& fields) {
    fields.Inherit<TutorialHook>().Add("str_parameter", &StringTutorialHook::strParameter);
}

bool JSONTutorialHook::Equals(const Object& other) const {
    if (!TutorialHook::Equals(other))
        return false;
    const std::optional<SharedDictionary>& theirs = static_cast<const JSONTutorialHook&>(other).jsonParameter;
    // If both parameters are missing, the hooks are equal. If just one is missing, they aren't.
    return jsonParameter && theirs ? jsonParameter->IsSameAs(*theirs) : !jsonParameter && !theirs;
}

void JSONTutorialHook::Describe(Fields<JSONTutorialHook>& fields) {
    fields.Inherit<TutorialHook>().Add("json_parameter", &JSONTutorialHook::jsonParameter);
}

bool TutorialCheckpointHook::Equals(const Object& other) const {
    if (!TutorialHook::Equals(other))
        return false;
    const auto& that = static_cast<const TutorialCheckpointHook&>(other);
    // A missing expiry equals only another missing one, so null and 0 minutes are different.
    return intParameter1 == that.intParameter1 && intParameter2 == that.intParameter2 &&
           expireAfterMinutes == that.expireAfterMinutes;
}

void TutorialCheckpointHook::Describe(Fields<TutorialCheckpointHook>& fields) {
    fields.Inherit<TutorialHook>()
        .Add("int_parameter1", &TutorialCheckpointHook::intParameter1)
        .Add("int_parameter2", &TutorialCheckpointHook::intParameter2)
        .Add("expire_after_minutes", &TutorialCheckpointHook::expireAfterMinutes);
}

} // namespace Pellory
