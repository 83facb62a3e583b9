#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

#include <optional>

namespace Pellory {

NAMED_ENUM(TutorialHookType, HIGHLIGHT_GAMEOBJECT = 2002, SET_TUTORIAL_CHECKPOINT = 3000,
           CLEAR_TUTORIAL_TRIGGER_TYPE = 3002, START_STORY_QUEST = 3003, ENABLE_TUTORIAL_HTTP_HEADER = 3100,
           FORCE_NAME_CHANGE = 5100, FORCE_SELECT_AVATAR = 5102, NAVIGATION = 6001);

/// Something that the client does while a tutorial stage is under way. Hooks are equal when their
/// class, type and parameters are.
struct TutorialHook : SharedRecord {
    using HookType = TutorialHookType;

    /// As a checkpoint hook's second parameter, keeps the checkpoint on the device.
    static constexpr int TUTORIAL_STORE_CHECKPOINT = 1;

    HookType hookType{};
    /// Sub-steps count from 1 here. None means from the stage's start, or until its end.
    std::optional<int> startSubStep;
    std::optional<int> endSubStep;
    /// Seconds.
    float delay = 0;
    std::string description;
    /// An unknown type does not keep its stage from running.
    bool ignoreCompatibility = false;

    /// Whether it has the parameter that it needs.
    virtual bool IsValid() const { return true; }
    bool IsCompatible() const { return ignoreCompatibility || IsDefined(hookType); }

    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override;

    static void Describe(Fields<TutorialHook>& fields);
};

struct IntTutorialHook : TutorialHook {
    int intParameter = 0;

    bool Equals(const Object& other) const override;

    static void Describe(Fields<IntTutorialHook>& fields);
};

struct StringTutorialHook : TutorialHook {
    std::optional<std::string> strParameter;

    bool IsValid() const override { return strParameter.has_value(); }
    bool Equals(const Object& other) const override;

    static void Describe(Fields<StringTutorialHook>& fields);
};

/// Equal only to a hook that holds the very same dictionary.
struct JSONTutorialHook : TutorialHook {
    std::optional<ValueDictionary> jsonParameter;

    bool IsValid() const override { return jsonParameter.has_value(); }
    bool Equals(const Object& other) const override;

    static void Describe(Fields<JSONTutorialHook>& fields);
};

struct TutorialCheckpointHook : TutorialHook {
    /// The checkpoint's id.
    int intParameter1 = 0;
    /// Anything but `TUTORIAL_STORE_CHECKPOINT` keeps it only until the game closes.
    int intParameter2 = 0;
    std::optional<int> expireAfterMinutes;

    bool Equals(const Object& other) const override;

    static void Describe(Fields<TutorialCheckpointHook>& fields);
};

} // namespace Pellory
