/*
 * Filters typed text one character at a time. Both validators ignore the existing text and the
 * position, and leave the decision to `UserExtension`, while a loader creates the right one by
 * name.
 */
#include "game/common/ui/input_validators.h"

#include "engine/data/type_registry.h"
#include "game/core/records/user.h"

namespace Pellory {

char32_t RichTextTagInputValidator::Validate(std::u16string_view, int, char32_t character) {
    return UserExtension::ValidateTagCharacters(character);
}

char32_t RichTextUsernameInputValidator::Validate(std::u16string_view, int, char32_t character) {
    return UserExtension::ValidateUsernameCharacters(character);
}

// Creates a new validator for each call. Names must match exactly, so "Tag" ends in the error.
Ref<InputValidator> LoadInputValidator(const std::string& name) {
    if (name == "tag")
        return New<RichTextTagInputValidator>();
    if (name == "username")
        return New<RichTextUsernameInputValidator>();
    throw KeyNotFoundError("There is no input validator named " + name);
}

const Registration inputValidators([](TypeRegistry& types) { types.Scheme("validator:", &LoadInputValidator); });

} // namespace Pellory
