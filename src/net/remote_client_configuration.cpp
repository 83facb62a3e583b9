#include "net/remote_client_configuration.h"

#include "foundation/utility/encoding_utilities.h"
#include "platform/network/url.h"
#include "runtime/fields.h"
#include "runtime/files.h"
#include "runtime/format.h"

#include <climits>

namespace Nuvo {
namespace {

/// A misspelt field would leave the client talking to the wrong server.
class ConfigurationReadContext : public ReadContext {
public:
    void OnUnknownMember() override { Fail("there is no such field"); }
};

/// Reading turns 1 into "1" and "no" into true, as it must for answers. In this file either is a mistake.
void RequireKinds(const Value& given, const Value& understood, ReadContext& context) {
    for (const auto& [key, value] : given.AsDictionary()) {
        const ReadContext::Step step(context, key);
        const Value& expected = understood.Get(key);
        const bool isNamedLevel = expected.IsNumber() && value.IsText() && !Json::TryParse(value.AsText());
        if (value.KindName() != expected.KindName() && !isNamedLevel)
            context.FailExpected(expected.KindName(), value);
    }
}

void ReadOver(RemoteClientConfiguration& configuration, const std::filesystem::path& file) {
    const Value data = Json::Parse(ReadFile(file), file.string());
    try {
        ConfigurationReadContext context;
        if (!data.IsDictionary())
            context.FailExpected("a dictionary", data);
        Codec<RemoteClientConfiguration>::Read(data, configuration, context);
        RequireKinds(data, ToValue(configuration), context);
    } catch (const DataError& error) {
        throw DataError(Format("{0}: {1}", file.string(), error));
    }
}

bool IsHost(const std::string& text) {
    const std::optional<Url> url = Url::TryParse("https://" + text + ":443");
    return url && url->path.empty();
}

/// Whether a name with more than dots stays in the folder that it is put in.
bool IsFileName(const std::string& text) {
    constexpr std::string_view notAllowed("/\\\0", 3);
    return text.size() <= NAME_MAX && text.find_first_of(notAllowed) == std::string::npos;
}

bool IsPort(int number) {
    return number >= 1 && number <= 65535;
}

void Validate(const RemoteClientConfiguration& configuration, const std::filesystem::path& file) {
    const auto require = [&](bool holds, std::string_view field, std::string_view expected) {
        if (!holds)
            throw DataError(Format("{0}: {1}: expected {2}", file.string(), field, expected));
    };
    require(IsHost(configuration.appServerDomain), "appServerDomain", "a host name or address");
    require(IsHost(configuration.subscriptionServerDomain), "subscriptionServerDomain", "a host name or address");
    require(IsPort(configuration.appServerSecurePort), "appServerSecurePort", "a port from 1 to 65535");
    require(IsPort(configuration.subscriptionServerPort), "subscriptionServerPort", "a port from 1 to 65535");
    require(configuration.caFile.empty() || std::filesystem::is_regular_file(configuration.caFile), "caFile",
            "the path of a certificate file");
    require(IsFileName(configuration.TechTreeCache().substr(1)), "techTreeCacheDesignation", "part of a folder's name");
}

/// What a server's file cannot claim for another: the certificate or else the address, and whoever else is shown the
/// session.
std::string IssuerOf(const RemoteClientConfiguration& server) {
    const bool hasCertificate = !server.caFile.empty();
    // With its own certificate, a server is the same at every port.
    const auto place = [&](const std::string& host, int port) {
        return hasCertificate ? host : Format("{0}:{1}", host, port);
    };
    const ValueList marks{hasCertificate ? ReadFile(server.caFile) : "",
                          place(server.appServerDomain, server.appServerSecurePort),
                          server.appServerHostHeader,
                          place(server.subscriptionServerDomain, server.subscriptionServerPort),
                          server.useSecureWebSocket,
                          server.forumEndpoint};
    return EncodingUtilities::Sha256(Json::Write(marks));
}

/// Whether the name may be what an earlier build, or this one, has given to another server.
bool MayNameAnother(const std::string& name, const RemoteClientConfiguration& server) {
    return name != server.AppServerAddress() && (name == "localhost" || name.find_first_of(".:@") != std::string::npos);
}

bool IsNameIn(const std::filesystem::path& file, const std::string& name) {
    return std::filesystem::exists(file) &&
           Json::TryParse(ReadFile(file)).value_or(Value()).Get("refreshTokenPrefix") == Value(name);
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
    ReadOver(*configuration, ShippedDataFolder() / "settings/remote_client.json");
    return configuration;
}

Ref<RemoteClientConfiguration> RemoteClientConfiguration::Load(const std::filesystem::path& file,
                                                               const std::filesystem::path& ownFile) {
    Ref<RemoteClientConfiguration> configuration = LoadShipped();
    configuration->refreshTokenPrefix.clear();
    configuration->techTreeCacheDesignation.clear();
    ReadOver(*configuration, file);
    // Or one server would be sent the login that another has issued, and be offered its tables.
    for (std::string* name : {&configuration->refreshTokenPrefix, &configuration->techTreeCacheDesignation}) {
        if (name->empty())
            *name = configuration->AppServerAddress();
    }
    if (!configuration->caFile.empty())
        configuration->caFile = std::filesystem::absolute(file).parent_path() / configuration->caFile;
    Validate(*configuration, file);
    std::string& name = configuration->refreshTokenPrefix;
    const bool isOwn = file == ownFile;
    if (isOwn || !(MayNameAnother(name, *configuration) || IsNameIn(ownFile, name)))
        configuration->formerTokenPrefix = name;
    name += "@" + (isOwn ? "" : IssuerOf(*configuration));
    return configuration;
}

std::string RemoteClientConfiguration::AppServerAddress() const {
    constexpr int usualPort = 443;
    return appServerSecurePort == usualPort ? appServerDomain : Format("{0}:{1}", appServerDomain, appServerSecurePort);
}

std::string RemoteClientConfiguration::TechTreeCache() const {
    return Format("/{0}-{1}", TECH_TREE_CACHE_PREFIX, techTreeCacheDesignation);
}

} // namespace Nuvo
