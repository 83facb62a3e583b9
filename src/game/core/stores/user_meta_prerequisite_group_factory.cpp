/*
 * Answers prerequisites about the client and the player by turning a key into a text. Both the
 * text for a single prerequisite and the evaluation of a whole rule use the same lookup, so they
 * agree. Nothing is cached here, and each call asks the application or the stores again.
 */
#include "game/core/stores/user_meta_prerequisite_group_factory.h"

#include "app/base_application.h"
#include "foundation/logging/logging.h"
#include "game/core/stores/user_store.h"
#include "net/client_information_utility.h"

namespace Pellory {
namespace {

constexpr const char* unknownValue = "-1";

// `index` counts from 0. For the version "2.7", index 1 returns "7", and index 2 returns "-1"
// because there is no third part.
std::string ClientVersionPart(size_t index) {
    const std::vector<std::string> parts = Split(BaseApplication::Instance().ClientVersion(), ".");
    return index < parts.size() ? parts[index] : unknownValue;
}

} // namespace

std::string UserMetaPrerequisiteGroupFactory::GetUserMetaValue(const std::string& key) {
    if (key == LOCALE_STRING)
        return ClientInformationUtility::GetLocale().value_or("");
    if (key == CHANNEL_STRING)
        return std::to_string(BaseApplication::Instance().ChannelId());
    if (key == CLIENT_VERSION_MAJOR_STRING)
        return ClientVersionPart(0);
    if (key == CLIENT_VERSION_MINOR_STRING)
        return ClientVersionPart(1);
    if (key == CLIENT_VERSION_PATCH_STRING)
        return ClientVersionPart(2);
    if (key == AVATAR_ID) {
        // There is no user before the login, so the avatar is unknown until then.
        const Ref<User> user = UserStore::Instance().GetGameUser();
        return user ? std::to_string(user->avatarId) : unknownValue;
    }
    // An unknown key doesn't stop the evaluation. The rule is then compared with "-1".
    Logging::LogError("Prerequisite userMetaKey {0} is not yet supported on the client. Implement if you need this.",
                      key);
    return unknownValue;
}

std::string UserMetaPrerequisiteGroupFactory::GetPrerequisiteValueString(const BasicPrerequisite& leaf) const {
    // Without a key there is nothing to look up, and the lookup would log an error.
    return leaf.prerequisiteIdString.empty() ? "" : GetUserMetaValue(leaf.prerequisiteIdString);
}

PrerequisiteEvalResult UserMetaPrerequisiteGroupFactory::EvalPrerequisite(const BasePrerequisite& rule) const {
    // `Parse` adds the names of all values that the rule compares.
    HashSet<std::string> keys;
    rule.Parse(keys);
    Dictionary<std::string, std::string> values;
    // The set contains each key once, so `Add` never gets a duplicate.
    for (const std::string& key : keys)
        values.Add(key, GetUserMetaValue(key));
    return rule.Eval(values);
}

} // namespace Pellory
