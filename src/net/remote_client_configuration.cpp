#include "net/remote_client_configuration.h"

#include "foundation/utility/encoding_utilities.h"
#include "platform/network/http_headers.h"
#include "platform/network/trusted_certificate.h"
#include "platform/network/url.h"
#include "runtime/fields.h"
#include "runtime/files.h"
#include "runtime/format.h"
#include "runtime/text.h"

#include <algorithm>

namespace Nuvo {
namespace {

/// Treats unknown fields as errors, since with a misspelt field the client might use the wrong server.
class ConfigurationReadContext : public ReadContext {
public:
    void OnUnknownMember() override { Fail("there is no such field"); }
};

/// Throws if a value in the configuration file has the wrong type, such as the text "12" for a number. The usual
/// conversion accepts such values, but here they could hide a mistake. The value of a `NAMED_ENUM` may also be written
/// as a name. The items of lists aren't checked. `fileContent` is the content of the file, and `parsedConfiguration` is
/// the configuration into which it was read.
void RequireExactTypes(const Value& fileContent, const Value& parsedConfiguration, ReadContext& context) {
    for (const auto& [key, value] : fileContent.AsDictionary()) {
        const ReadContext::Step errorPathStep(context, key);
        const Value& parsedValue = parsedConfiguration.Get(key);
        // An enum value is a number in `parsedConfiguration`, but can be a name in the file. A text such as "12" isn't
        // a name.
        const bool containsJsonValue = value.IsText() && Json::TryParse(value.AsText());
        const bool isEnumName = parsedValue.IsNumber() && value.IsText() && !containsJsonValue;
        if (value.KindName() != parsedValue.KindName() && !isEnumName)
            context.FailExpected(parsedValue.KindName(), value);
    }
}

void OverwriteFromFile(RemoteClientConfiguration& configuration, const std::filesystem::path& file) {
    const Value data = Json::Parse(ReadFile(file), file.string());
    try {
        ConfigurationReadContext context;
        if (!data.IsDictionary())
            context.FailExpected("a dictionary", data);
        Codec<RemoteClientConfiguration>::Read(data, configuration, context);
        // `Read` also accepts some values of other types, such as the text "443" for a port.
        RequireExactTypes(data, ToValue(configuration), context);
    } catch (const DataError& error) {
        throw DataError(Format("{0}: {1}", file.string(), error));
    }
}

/// Whether the text is a host name or address, with or without a port.
bool IsHostWithOptionalPort(const std::string& text) {
    const std::optional<Url> url = Url::TryParse("https://" + text);
    return url && url->path.empty();
}

bool IsHostWithoutPort(const std::string& text) {
    return IsHostWithOptionalPort(text + ":443");
}

bool IsPort(int number) {
    return number >= 1 && number <= 65535;
}

/// Whether the configuration may set this header. Returns false for an invalid name, and for the headers that only the
/// client may set, such as "Authorization".
bool MayConfigureHeader(const std::string& name) {
    constexpr std::string_view reservedHeaders[] = {"Host",           "Content-Length", "Transfer-Encoding",
                                                    "Connection",     "Authorization",  "PloverAuthToken",
                                                    "Idempotency-Key"};
    return !name.empty() && Url::EscapeData(name) == name &&
           std::ranges::none_of(reservedHeaders, [&](std::string_view each) { return EqualsIgnoreCase(each, name); });
}

void Validate(const RemoteClientConfiguration& configuration, const std::filesystem::path& file) {
    const auto require = [&](bool holds, std::string_view field, std::string_view expected) {
        if (!holds)
            throw DataError(Format("{0}: {1}: expected {2}", file.string(), field, expected));
    };
    require(IsHostWithoutPort(configuration.appServerDomain), "appServerDomain", "a host name or address");
    require(IsHostWithoutPort(configuration.subscriptionServerDomain), "subscriptionServerDomain",
            "a host name or address");
    require(IsPort(configuration.appServerSecurePort), "appServerSecurePort", "a port from 1 to 65535");
    require(IsPort(configuration.subscriptionServerPort), "subscriptionServerPort", "a port from 1 to 65535");
    const auto requireHostHeader = [&](const std::string& host, std::string_view field) {
        require(host.empty() || IsHostWithOptionalPort(host), field, "a host name or address");
    };
    requireHostHeader(configuration.appServerHostHeader, "appServerHostHeader");
    requireHostHeader(configuration.subscriptionServerHostHeader, "subscriptionServerHostHeader");
    const bool isCertificateMissing = !configuration.caFile.empty() && configuration.certificate.empty();
    require(!isCertificateMissing, "caFile", "the path of a certificate file");
    for (int index = 0; const auto& [header, value] : configuration.appServerHeaders) {
        const std::string field = Format("appServerHeaders.{0}.", index++);
        require(MayConfigureHeader(header), field + "header",
                "the name of a header that the client does not set itself");
        require(std::ranges::none_of(value, &HttpHeaders::IsControl), field + "value",
                "a text without control characters");
    }
}

/// Returns the name under which the login and other data for this server are stored. The name is a hash of everything
/// that determines who receives the login, so that a stored login is never sent to another server.
std::string StorageNameOf(const RemoteClientConfiguration& server, const std::string& publicKey) {
    // Somebody else's server may run on another port of the same host. So the port matters, unless the server must
    // prove its identity with the public key. Without encryption, it can't do that, so the port of an unencrypted
    // WebSocket always matters.
    const auto hostIdentity = [&](const std::string& host, int port) {
        return publicKey.empty() ? Format("{0}:{1}", host, port) : host;
    };
    const int unencryptedPort = server.useSecureWebSocket ? 0 : server.subscriptionServerPort;
    const std::optional<Url> forum = Url::TryParse(server.forumEndpoint);
    const ListRef identifyingValues{
        EncodingUtilities::Sha256(publicKey), hostIdentity(server.appServerDomain, server.appServerSecurePort),
        server.appServerHostHeader, hostIdentity(server.subscriptionServerDomain, server.subscriptionServerPort),
        server.subscriptionServerHostHeader, unencryptedPort,
        // The forum receives the access token, so its host counts, too. The host of the game server is already above.
        forum && forum->host != server.appServerDomain ? forum->host : ""};
    return EncodingUtilities::Sha256(Json::Write(identifyingValues));
}

/// Returns the name under which an earlier build stored the login for this server. Returns an empty text for some
/// servers, because that build could use the same name for another server. The stored login could then belong to the
/// other server.
std::string FormerStorageNameOf(const RemoteClientConfiguration& server, const std::string& certificate) {
    // Two servers could have the same former name if they differed only in `subscriptionServerHostHeader`, or in the
    // port of an unencrypted WebSocket.
    if (!server.useSecureWebSocket || !server.subscriptionServerHostHeader.empty())
        return "";
    const auto hostIdentity = [&](const std::string& host, int port) {
        return certificate.empty() ? Format("{0}:{1}", host, port) : host;
    };
    // These are the values that the earlier build used, in the same order.
    const ListRef identifyingValues{certificate,
                                    hostIdentity(server.appServerDomain, server.appServerSecurePort),
                                    server.appServerHostHeader,
                                    hostIdentity(server.subscriptionServerDomain, server.subscriptionServerPort),
                                    server.useSecureWebSocket,
                                    server.forumEndpoint};
    constexpr int usualPort = 443;
    const std::string address = server.appServerSecurePort == usualPort
                                    ? server.appServerDomain
                                    : Format("{0}:{1}", server.appServerDomain, server.appServerSecurePort);
    return Format("{0}@{1}", server.refreshTokenPrefix.empty() ? address : server.refreshTokenPrefix,
                  EncodingUtilities::Sha256(Json::Write(identifyingValues)));
}

} // namespace

void RemoteClientConfiguration::CustomHeader::Describe(Fields<CustomHeader>& fields) {
    fields.Add("header", &CustomHeader::header).Add("value", &CustomHeader::value);
}

void RemoteClientConfiguration::Describe(Fields<RemoteClientConfiguration>& fields) {
    using Self = RemoteClientConfiguration;
    fields.Add("gameIdString", &Self::gameIdString)
        .Add("clientSecret", &Self::clientSecret)
        .Add("caFile", &Self::caFile)
        .Add("appServerDomain", &Self::appServerDomain)
        .Add("appServerIPBackups", &Self::appServerIPBackups)
        .Add("appServerHostHeader", &Self::appServerHostHeader)
        .Add("appServerHeaders", &Self::appServerHeaders)
        .Add("appServerInsecurePort", &Self::appServerInsecurePort)
        .Add("appServerSecurePort", &Self::appServerSecurePort)
        .Add("validateSSLCertificate", &Self::validateSSLCertificate)
        .Add("idempotencyKeysEnabled", &Self::idempotencyKeysEnabled)
        .Add("subscriptionServerDomain", &Self::subscriptionServerDomain)
        .Add("subscriptionServerIPBackups", &Self::subscriptionServerIPBackups)
        .Add("subscriptionServerHostHeader", &Self::subscriptionServerHostHeader)
        .Add("subscriptionServerPort", &Self::subscriptionServerPort)
        .Add("useSecureWebSocket", &Self::useSecureWebSocket)
        .Add("assetServerFormat", &Self::assetServerFormat)
        .Add("assetServerCDN", &Self::assetServerCDN)
        .Add("assetServerDomain", &Self::assetServerDomain)
        .Add("assetServerIPBackups", &Self::assetServerIPBackups)
        .Add("assetServerHostHeader", &Self::assetServerHostHeader)
        .Add("forumEndpoint", &Self::forumEndpoint)
        .Add("forumWeburl", &Self::forumWeburl)
        .Add("useBundledTechtree", &Self::useBundledTechtree)
        .Add("shouldCacheDNSResults", &Self::shouldCacheDNSResults)
        .Add("techTreeCacheDesignation", &Self::techTreeCacheDesignation)
        .Add("refreshTokenPrefix", &Self::refreshTokenPrefix)
        .Add("IAPEnabled", &Self::IAPEnabled)
        .Add("QueueGetProducts", &Self::QueueGetProducts)
        .Add("enableDebugLogging", &Self::enableDebugLogging)
        .Add("enableDebugButtons", &Self::enableDebugButtons)
        .Add("debugLogLevel", &Self::debugLogLevel)
        .Add("debugLogType", &Self::debugLogType)
        .Add("expectCheatsEnabled", &Self::expectCheatsEnabled)
        .Add("helpwrenEnabled", &Self::helpwrenEnabled)
        .Add("helpwrenEndpoint", &Self::helpwrenEndpoint)
        .Add("helpwrenProductToken", &Self::helpwrenProductToken)
        .Add("helpwrenPollIntervalInSeconds", &Self::helpwrenPollIntervalInSeconds)
        .Add("metricsEnabled", &Self::metricsEnabled)
        .Add("localizationEnabled", &Self::localizationEnabled);
}

Ref<RemoteClientConfiguration> RemoteClientConfiguration::LoadShipped() {
    auto configuration = New<RemoteClientConfiguration>();
    OverwriteFromFile(*configuration, ShippedDataFolder() / "settings/remote_client.json");
    return configuration;
}

Ref<RemoteClientConfiguration> RemoteClientConfiguration::Load(const std::filesystem::path& file) {
    Ref<RemoteClientConfiguration> configuration = LoadShipped();
    OverwriteFromFile(*configuration, file);
    const std::filesystem::path caFile = file.parent_path() / configuration->caFile;
    const std::string caFileContent = std::filesystem::is_regular_file(caFile) ? ReadFile(caFile) : "";
    const TrustedCertificate certificate = TrustedCertificate::Read(caFileContent);
    configuration->certificate = certificate.pem;
    Validate(*configuration, file);
    // This uses the `refreshTokenPrefix` from the file, so it comes before the replacement below.
    configuration->formerStorageName = FormerStorageNameOf(*configuration, caFileContent);
    // The data for each server, such as the login, is stored under a name of its own, and not under those in the file.
    const std::string storageName = StorageNameOf(*configuration, certificate.publicKey);
    configuration->refreshTokenPrefix = storageName;
    configuration->techTreeCacheDesignation = storageName;
    return configuration;
}

std::string RemoteClientConfiguration::TechTreeCache() const {
    return Format("/{0}-{1}", TECH_TREE_CACHE_PREFIX, techTreeCacheDesignation);
}

} // namespace Nuvo
