#pragma once

#include "engine/assets/asset.h"
#include "foundation/localization/localized_string.h"

namespace Pellory {

/// The texts that the player sees when linking an account.
class LinkDisplaySetting : public Asset {
public:
    static void Describe(Fields<LinkDisplaySetting>& fields);

    std::string LinkConfirmTitle(const std::string& serviceName, const std::string& currentGameUsername) const {
        return Format(linkConfirmTitle, serviceName, currentGameUsername);
    }
    std::string LinkConfirmMessage(const std::string& serviceName, const std::string& currentGameUsername) const {
        return Format(linkConfirmMessage, serviceName, currentGameUsername);
    }
    std::string SwapConfirmTitle(const std::string& serviceName, const std::string& linkedGameUsername,
                                 const std::string& currentGameUsername) const {
        return Format(swapConfirmTitle, serviceName, linkedGameUsername, currentGameUsername);
    }
    std::string SwapConfirmMessage(const std::string& serviceName, const std::string& linkedGameUsername,
                                   const std::string& currentGameUsername) const {
        return Format(swapConfirmMessage, serviceName, linkedGameUsername, currentGameUsername);
    }
    std::string NoUsersToLinkErrorMessage(const std::string& serviceName) const {
        return Format(noUsersToLinkErrorMessage, serviceName);
    }

private:
    LocalizedString linkConfirmTitle = "Link?";
    LocalizedString linkConfirmMessage = "This {0} will now be associated with {1}. Continue?";
    LocalizedString swapConfirmTitle = "Swap?";
    LocalizedString swapConfirmMessage =
        "This {0} is already associated with {1}. Swap to {1}? (You will lose access to {2})";
    LocalizedString noUsersToLinkErrorMessage = "Cannot link this {0}. Try again later.";
};

} // namespace Pellory
