#pragma once

#include "app/auth/grant_type.h"
#include "runtime/value.h"

namespace Nuvo {

/// The parameters of a login, or of the call that creates a user.
struct AuthParameters {
    /// Returns the dictionary that is sent to the server. It contains the grant type, all `parameters`, and
    /// `clientInformation` as JSON text.
    DictionaryRef Build() const;

    GrantType grantType = GrantType::TEMPORARY;
    DictionaryRef clientInformation;
    DictionaryRef parameters;
};

class IAuthParametersFactory {
public:
    virtual ~IAuthParametersFactory() = default;

    virtual AuthParameters CreateAuthParameters() const = 0;
};

/// Creates the parameters that every game needs, such as the client's id and secret and the description of the device.
/// A game can derive a factory that adds other parameters.
class BaseAuthParametersFactory : public Object, public IAuthParametersFactory {
public:
    AuthParameters CreateAuthParameters() const override;
};

} // namespace Nuvo
