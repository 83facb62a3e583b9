#pragma once

#include "app/stores/base_records.h"

#include <optional>
#include <vector>

namespace Engine {
struct Color;
}

namespace Pellory {

/// The record of a player. It adds this game's own members to `GameUser`.
struct User : GameUser {
    std::optional<uint64_t> power;
    std::optional<uint64_t> troopKills;
    std::string groupTag;
    std::optional<int> groupId;
    std::optional<int> townhallLevel;
    std::optional<int> homeWorldId;
    /// When the player last moved to another world, in Unix seconds.
    std::optional<double> lastShardTransfer;

    /// Creates a user from any record that contains a player's id, name and avatar.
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

    /// Returns "[TAG] Name", or only the name if there is no tag.
    static std::string FormatUsername(const std::string& username, const std::string& groupTag);
    static std::string GetFormattedUsername(const User& user) { return FormatUsername(user.username, user.groupTag); }
    /// Splits a text such as "[TAG] Name". The space after the tag remains part of the name.
    static TagAndUsername SplitTagAndUsername(const std::string& tagAndUsername);

    /// Returns rich text in which only the tag is coloured. The first colour is for members of the player's own crew,
    /// and the second for all others.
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

    /// This and the next function return the character that an input field should insert when the player types
    /// `addedChar`. `ValidateUsernameCharacters` returns 0 if names must not contain it.
    static char32_t ValidateUsernameCharacters(char32_t addedChar);
    static char32_t ValidateTagCharacters(char32_t addedChar);
};

struct UsersPacket : Object {
    std::vector<Ref<User>> users;

    static void Describe(Fields<UsersPacket>& fields);
};

} // namespace Pellory
