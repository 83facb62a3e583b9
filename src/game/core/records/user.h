#pragma once

#include "app/stores/base_records.h"

#include <optional>
#include <vector>

namespace Engine {
struct Color;
}

namespace Pellory {

/// A player as the game sees them.
struct User : GameUser {
    std::optional<uint64_t> power;
    std::optional<uint64_t> troopKills;
    std::string groupTag;
    std::optional<int> groupId;
    std::optional<int> townhallLevel;
    std::optional<int> homeWorldId;
    /// In Unix seconds.
    std::optional<double> lastShardTransfer;

    /// With the id, name and avatar of any record that names a player.
    template <class Record>
    static Ref<User> Of(const Record& record) {
        const Ref<User> user = New<User>();
        user->userId = record.userId;
        user->username = record.username;
        user->avatarId = record.avatarId;
        user->avatarType = record.avatarType;
        return user;
    }

    static void Describe(Fields<User>& fields);
};

class UserExtension {
public:
    struct TagAndUsername {
        std::optional<std::string> groupTag;
        std::string username;
    };

    /// "[TAG] Name", or the name alone without a tag.
    static std::string FormatUsername(const std::string& username, const std::string& groupTag);
    static std::string GetFormattedUsername(const User& user) { return FormatUsername(user.username, user.groupTag); }
    /// The name keeps the space that followed the tag.
    static TagAndUsername SplitTagAndUsername(const std::string& tagAndUsername);

    /// Rich text, in the first colour for the player's own group and in the second for any other.
    static std::string FormatUsernameWithColorTag(const std::string& username, std::optional<int> groupId,
                                                  const std::string& groupTag, const Color& sameGroupColor,
                                                  const Color& otherGroupColor);
    static std::string GetFormattedUsernameWithColorTag(const User& user, const Color& sameGroupColor,
                                                        const Color& otherGroupColor);
    static std::string FormatUsernameWithColor(const std::string& username, std::optional<int> groupId,
                                               const std::string& groupTag, const Color& sameGroupColor,
                                               const Color& otherGroupColor);
    static std::string GetFormattedUsernameWithColor(const User& user, const Color& sameGroupColor,
                                                     const Color& otherGroupColor);
    static std::string FormatTagWithColor(const std::string& groupTag, const Color& sameGroupColor,
                                          const Color& otherGroupColor);

    /// For input fields: the character to put in for the one typed, or 0 for none.
    static char32_t ValidateUsernameCharacters(char32_t addedChar);
    static char32_t ValidateTagCharacters(char32_t addedChar);
};

struct UsersPacket : Object {
    std::vector<Ref<User>> users;

    static void Describe(Fields<UsersPacket>& fields);
};

} // namespace Pellory
