/*
 * Formats player names and group tags as rich text, in one color for the player's own group and in
 * another for the rest. The methods that take a `User` just unpack it for those that take single
 * values. `GroupService` decides which group is the player's own, and a pending request to join
 * does not count.
 */
#include "foundation/ui/color_extension.h"
#include "game/core/records/player_text.h"
#include "game/core/records/user.h"
#include "game/groups/model/group_service.h"

namespace Pellory {
namespace {

// Escapes the text before adding the markup, so that the color tags written here stay the only
// markup.
std::string Colored(const std::string& playerText, const Color& color) {
    return "<color=#" + ColorExtension::ToHex(color) + ">" + PlayerText::Escape(playerText) + "</color>";
}

} // namespace

std::string UserExtension::FormatUsernameWithColorTag(const std::string& username, std::optional<int> groupId,
                                                      const std::string& groupTag, const Color& sameGroupColor,
                                                      const Color& otherGroupColor) {
    // Without a tag there is nothing to color, so neither color is used.
    if (groupTag.empty())
        return PlayerText::Escape(username);
    const Color& color = GroupService::IsMyGroup(groupId) ? sameGroupColor : otherGroupColor;
    // `Colored` escapes the tag.
    return Colored("[" + groupTag + "]", color) + " " + PlayerText::Escape(username);
}

std::string UserExtension::GetFormattedUsernameWithColorTag(const User& user, const Color& sameGroupColor,
                                                            const Color& otherGroupColor) {
    return FormatUsernameWithColorTag(user.username, user.groupId, user.groupTag, sameGroupColor, otherGroupColor);
}

// Colors the name and the tag as one text, whereas `FormatUsernameWithColorTag` colors the tag and
// leaves the name plain.
std::string UserExtension::FormatUsernameWithColor(const std::string& username, std::optional<int> groupId,
                                                   const std::string& groupTag, const Color& sameGroupColor,
                                                   const Color& otherGroupColor) {
    return Colored(FormatUsername(username, groupTag),
                   GroupService::IsMyGroup(groupId) ? sameGroupColor : otherGroupColor);
}

std::string UserExtension::GetFormattedUsernameWithColor(const User& user, const Color& sameGroupColor,
                                                         const Color& otherGroupColor) {
    return FormatUsernameWithColor(user.username, user.groupId, user.groupTag, sameGroupColor, otherGroupColor);
}

// Has only the tag to go by, and no group id. An empty tag gets `otherGroupColor`, because
// `IsMyGroupTag` rejects it.
std::string UserExtension::FormatTagWithColor(const std::string& groupTag, const Color& sameGroupColor,
                                              const Color& otherGroupColor) {
    return Colored(groupTag, GroupService::IsMyGroupTag(groupTag) ? sameGroupColor : otherGroupColor);
}

} // namespace Pellory
