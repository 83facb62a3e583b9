#include "app/auth/auth_parameters.h"

#include "app/base_application.h"
#include "net/client_information_utility.h"
#include "net/remote_client_configuration.h"
#include "runtime/json.h"

namespace Nuvo {

DictionaryRef AuthParameters::Build() const {
    const DictionaryRef result{{"grant_type", grantType.ToString()}};
    for (const auto& [name, value] : parameters)
        result.Add(name, value);
    result.Set("client_information", Json::Write(clientInformation));
    return result;
}

AuthParameters BaseAuthParametersFactory::CreateAuthParameters() const {
    const BaseApplication& application = BaseApplication::Instance();
    return {.clientInformation = ClientInformationUtility::GetClientInformationMap(application),
            .parameters = {{"client_version", application.ClientVersion()},
                           {"channel_id", application.ChannelId()},
                           {"client_id", application.ClientId()},
                           {"client_secret", application.ServerConfiguration()->clientSecret},
                           {"scope", "[]"}}};
}

} // namespace Nuvo
