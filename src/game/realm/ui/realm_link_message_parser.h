#pragma once

#include "engine/assets/asset.h"
#include "game/realm/records/realm_coordinate.h"
#include "runtime/fields_fwd.h"
#include "runtime/regex.h"

namespace Pellory {

struct MultiSite;
struct Site;

/// The place to which a link in a text leads.
struct RealmLinkTarget {
    bool operator==(const RealmLinkTarget&) const = default;

    RealmCoordinate tile = RealmCoordinate::Empty();
    /// The floor in the building, or -1 if the link leads to the whole tile.
    int z = -1;
};

/// Encodes places in the city as text for messages, and replaces this text by links when a message is shown.
/// `data/settings/realm_link_message_parser.xml` sets the formats.
class RealmLinkMessageParser : public Asset {
public:
    static constexpr std::string_view LINK_ID_PREFIX = "rl:";
    static constexpr std::string_view LINK_ID_JOIN = ",";

    std::string EncodeRealmObjectLink(const Site& site) const;
    std::string EncodeRealmObjectLink(const MultiSite& multiSite) const;
    std::string EncodeRealmObjectLink(RealmCoordinate tile) const;

    /// A message can contain encoded places of the city. Replaces each of them by a link that leads to this place. The
    /// result is rich text, so callers must first escape what a player has written.
    std::string ParseMessage(std::string_view message) const;
    /// Parses the id of a link that `ParseMessage` has created. Returns null for any other id.
    static std::optional<RealmLinkTarget> TryParseRealmLink(std::string_view link);

    static void Describe(Fields<RealmLinkMessageParser>& fields);

private:
    void Initialize();
    std::string EvaluateCoords(const RegexMatch& match) const;

    /// The regular expression that finds encoded places. Its first two groups are x and y. If there are more groups,
    /// the last one is the floor.
    std::string regexString;
    std::string siteEncoding;
    std::string multiSiteEncoding;
    /// The pattern of the text that the player sees. {0} stands for x, and {1} for y.
    std::string linkTextPattern;
    std::optional<Regex> regex;
};

} // namespace Pellory
