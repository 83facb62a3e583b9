#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

#include <optional>

namespace Pellory {

NAMED_ENUM(TutorialHookType, HIGHLIGHT_GAMEOBJECT = 2002, SET_TUTORIAL_CHECKPOINT = 3000,
           CLEAR_TUTORIAL_TRIGGER_TYPE = 3002, START_STORY_QUEST = 3003, ENABLE_TUTORIAL_HTTP_HEADER = 3100,
           FORCE_NAME_CHANGE = 5100, FORCE_SELECT_AVATAR = 5102, NAVIGATION = 6001);

/// An action of the client during a tutorial stage, such as highlighting a button. Two hooks are equal if their class,
/// type and parameters are.
struct TutorialHook : SharedRecord {
    using HookType = TutorialHookType;

    /// If `TutorialCheckpointHook::intParameter2` has this value, the checkpoint is stored on the device.
    static constexpr int TUTORIAL_STORE_CHECKPOINT = 1;

    HookType hookType{};
    /// The hook's action begins at `startSubStep`, and ends when the player reaches `endSubStep`. The first sub-step is
    /// 1. Null stands for the start or the end of the stage.
    std::optional<int> startSubStep;
    std::optional<int> endSubStep;
    /// The delay in seconds before the action begins.
    float delay = 0;
    std::string description;
    /// Whether the stage can run even if this client doesn't know the hook's type.
    bool ignoreCompatibility = false;

    /// Whether the hook has the text or the JSON parameter that its action needs, such as the name of the button to
    /// highlight.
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

/// A hook with a JSON parameter. Two different dictionary objects never count as equal, even if their contents are.
struct JSONTutorialHook : TutorialHook {
    std::optional<SharedDictionary> jsonParameter;

    bool IsValid() const override { return jsonParameter.has_value(); }
    bool Equals(const Object& other) const override;

    static void Describe(Fields<JSONTutorialHook>& fields);
};

struct TutorialCheckpointHook : TutorialHook {
    /// The id of the checkpoint.
    int intParameter1 = 0;
    /// Where the checkpoint is kept. `TUTORIAL_STORE_CHECKPOINT` means on the device. With any other value, the
    /// checkpoint is lost when the game closes or restarts.
    int intParameter2 = 0;
    std::optional<int> expireAfterMinutes;

    bool Equals(const Object& other) const override;

    static void Describe(Fields<TutorialCheckpointHook>& fields);
};

} // namespace Pellory
