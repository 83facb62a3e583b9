#pragma once

#include "observation/prerequisites/prerequisite_group_factory.h"

namespace Pellory {

/// Lets rules test facts about the client, such as its version. Their values are texts.
class UserMetaPrerequisiteGroupFactory : public AbstractPrerequisiteGroupFactory {
public:
    static constexpr std::string_view LOCALE_STRING = "locale";
    static constexpr std::string_view CHANNEL_STRING = "channel_id";
    static constexpr std::string_view CLIENT_VERSION_MAJOR_STRING = "client_version_major";
    static constexpr std::string_view CLIENT_VERSION_MINOR_STRING = "client_version_minor";
    static constexpr std::string_view CLIENT_VERSION_PATCH_STRING = "client_version_patch";
    static constexpr std::string_view AVATAR_ID = "avatar_id";

    /// "-1" for what is not known.
    static std::string GetUserMetaValue(const std::string& key);

    std::string GetPrerequisiteValueString(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return "user meta"; }
    /// No screen shows these facts, so that only a mistake asks for their icon.
    std::string GetPrerequisiteAssetName(const BasicPrerequisite&) const override { ThrowCannotAnswer(__func__); }
    /// A text is no progress.
    bool DisplayPrerequisiteProgress(const BasicPrerequisite&) const override { return false; }
    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const override;
};

} // namespace Pellory
