#pragma once

#include "engine/assets/asset.h"
#include "foundation/localization/localized_string.h"

namespace Pellory {

/// The titles for the required tasks and for the optional tasks of a quest.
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
