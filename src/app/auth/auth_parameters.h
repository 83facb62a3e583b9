#pragma once

#include "app/auth/grant_type.h"
#include "runtime/value.h"

namespace Nuvo {

/// What an auth call sends.
struct AuthParameters {
    /// The grant type, the parameters, and last the client information as JSON text.
    ValueDictionary Build() const;

    GrantType grantType = GrantType::TEMPORARY;
    ValueDictionary clientInformation;
    ValueDictionary parameters;
};

class IAuthParametersFactory {
public:
    virtual ~IAuthParametersFactory() = default;

    virtual AuthParameters CreateAuthParameters() const = 0;
};

/// The client's identity and secret, and the device's description. A game adds its own parameters.
class BaseAuthParametersFactory : public Object, public IAuthParametersFactory {
public:
    AuthParameters CreateAuthParameters() const override;
};

} // namespace Nuvo
