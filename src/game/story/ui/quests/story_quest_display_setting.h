#pragma once

#include "engine/assets/asset.h"
#include "foundation/localization/localized_string.h"

namespace Pellory {

/// What the two sections of a task group are called.
class StoryQuestDisplaySetting final : public Asset {
public:
    std::string RequiredTasksTitle() const { return requiredTasksTitle; }
    std::string OptionalTasksTitle() const { return optionalTasksTitle; }

    static void Describe(Fields<StoryQuestDisplaySetting>& fields);

private:
    LocalizedString requiredTasksTitle;
    LocalizedString optionalTasksTitle;
};

} // namespace Pellory
