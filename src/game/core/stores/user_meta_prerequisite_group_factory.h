#pragma once

#include "observation/prerequisites/prerequisite_group_factory.h"

namespace Pellory {

/// Lets prerequisites check facts such as the client's version or the player's avatar. The values are texts.
class UserMetaPrerequisiteGroupFactory : public AbstractPrerequisiteGroupFactory {
public:
    static constexpr std::string_view LOCALE_STRING = "locale";
    static constexpr std::string_view CHANNEL_STRING = "channel_id";
    static constexpr std::string_view CLIENT_VERSION_MAJOR_STRING = "client_version_major";
    static constexpr std::string_view CLIENT_VERSION_MINOR_STRING = "client_version_minor";
    static constexpr std::string_view CLIENT_VERSION_PATCH_STRING = "client_version_patch";
    static constexpr std::string_view AVATAR_ID = "avatar_id";

    /// Returns the value of one of the keys above. For example, the value of "client_version_major" is the first part
    /// of the client's version. Returns "-1" if the value is unknown, or an empty text for an unknown locale.
    static std::string GetUserMetaValue(const std::string& key);

    std::string GetPrerequisiteValueString(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return "user meta"; }
    /// Throws, because no screen shows prerequisites of this group.
    std::string GetPrerequisiteAssetName(const BasicPrerequisite&) const override { ThrowCannotAnswer(__func__); }
    /// Returns false, because these prerequisites compare texts, and a screen can only show numbers as progress.
    bool DisplayPrerequisiteProgress(const BasicPrerequisite&) const override { return false; }
    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const override;
};

} // namespace Pellory
