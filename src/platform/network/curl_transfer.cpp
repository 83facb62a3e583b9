#include "platform/network/curl_transfer.h"

#include "runtime/text.h"

namespace Engine {
namespace {

/// A request that must not be sent twice only uses a connection that was idle for at most this time. libcurl ignores
/// fractions of a second, so this means less than three seconds.
constexpr long longestIdleSeconds = 2;

/// An estimate of the memory that libcurl uses for each header, without the header's text, in bytes.
constexpr size_t headerOverhead = 256;

/// libcurl ends with this error after `OnHeader` or `OnBody` has returned `CURL_WRITEFUNC_ERROR`.
constexpr CURLcode answerTooLongCode = CURLE_WRITE_ERROR;

bool IsLoopback(const Url& url) {
    return url.host == "localhost" || url.host == "::1" || (url.host.starts_with("127.") && url.HasNumericHost());
}

bool IsTlsError(CURLcode result) {
    return result == CURLE_SSL_CONNECT_ERROR || result == CURLE_PEER_FAILED_VERIFICATION ||
           result == CURLE_SSL_CACERT_BADFILE;
}

/// Reads the status from a line such as "HTTP/1.1 404 Not Found".
void ReadStatusLine(std::string_view line, HttpResponse& response) {
    const size_t space = line.find(' ');
    if (space == std::string_view::npos || line.size() < space + 4)
        return;
    response.status = TryParse<int32_t>(line.substr(space + 1, 3)).value_or(0);
    response.statusText = Trim(line.substr(space + 4));
}

} // namespace

CurlTransfer::CurlTransfer(HttpRequest request, std::function<void(HttpProgress)> onProgress)
    : request(std::move(request)), onProgress(std::move(onProgress)), easy(curl_easy_init()) {
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    // Lets a cancelled transfer end without waiting for the name server, because that would block this thread.
    curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L);
    // With HTTP/2, servers can also send data over idle connections. `CurlPool` would take this for the end of a
    // connection.
    curl_easy_setopt(easy, CURLOPT_HTTP_VERSION, long{CURL_HTTP_VERSION_1_1});
    curl_easy_setopt(easy, CURLOPT_SUPPRESS_CONNECT_HEADERS, 1L);
    curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, errorDetail.data());
    curl_easy_setopt(easy, CURLOPT_PREREQFUNCTION, &OnConnected);
    curl_easy_setopt(easy, CURLOPT_PREREQDATA, this);
    curl_easy_setopt(easy, CURLOPT_HEADERFUNCTION, &OnHeader);
    curl_easy_setopt(easy, CURLOPT_HEADERDATA, this);
    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, &OnBody);
    curl_easy_setopt(easy, CURLOPT_WRITEDATA, this);
    SetTarget();
    SetContent();
    // Avoids connections that were idle for long if the request must not be sent again. The server may be about to
    // close such a connection, and the request would then be lost.
    if (this->request.resendLimit == 0)
        curl_easy_setopt(easy, CURLOPT_MAXAGE_CONN, longestIdleSeconds);
}

CurlTransfer::~CurlTransfer() {
    curl_easy_cleanup(easy);
    curl_slist_free_all(headers);
    curl_slist_free_all(connectTo);
}

void CurlTransfer::SetTarget() {
    Url url = request.url;
    // Connects to the given address, but asks for the certificate of the server's name.
    if (!request.tls.serverName.empty()) {
        url.host = request.tls.serverName;
        const std::string forAnyHostAndPort = "::";
        connectTo = curl_slist_append(nullptr, (forAnyHostAndPort + request.url.Authority()).c_str());
        curl_easy_setopt(easy, CURLOPT_CONNECT_TO, connectTo);
    }
    curl_easy_setopt(easy, CURLOPT_URL, url.ToString().c_str());

    // A proxy on another computer couldn't reach a loopback address of this one.
    if (IsLoopback(request.url))
        curl_easy_setopt(easy, CURLOPT_PROXY, "");
    if (!request.tls.certificate.empty())
        TrustOnly(request.tls.certificate);
}

void CurlTransfer::TrustOnly(std::string& certificate) {
    curl_blob blob{.data = certificate.data(), .len = certificate.size(), .flags = CURL_BLOB_NOCOPY};
    curl_easy_setopt(easy, CURLOPT_CAINFO_BLOB, &blob);
    // Without this, libcurl would also trust the certificates in the system's folder.
    curl_easy_setopt(easy, CURLOPT_CAPATH, nullptr);
}

void CurlTransfer::SetContent() {
    // "Name:" removes a header, and "Name;" adds an empty one. With "Expect", libcurl would send only the headers of a
    // long request at first, and wait up to a second for the server to agree.
    headers = curl_slist_append(nullptr, "Expect:");
    for (const auto& [name, value] : request.headers)
        headers = curl_slist_append(headers, (value.empty() ? name + ";" : name + ": " + value).c_str());
    curl_easy_setopt(easy, CURLOPT_HTTPHEADER, headers);

    if (request.body) {
        curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body->size()));
        curl_easy_setopt(easy, CURLOPT_POSTFIELDS, request.body->data());
    }
}

int CurlTransfer::OnConnected(void* self, char*, char*, int, int) {
    // Limits how often the request is sent. If the server has closed a kept-alive connection, libcurl sends the request
    // again by itself, and a purchase might be made twice.
    auto& transfer = *static_cast<CurlTransfer*>(self);
    if (transfer.timesSent++ > transfer.request.resendLimit)
        return CURL_PREREQFUNC_ABORT;
    transfer.onProgress(HttpProgress::Waiting);
    return CURL_PREREQFUNC_OK;
}

size_t CurlTransfer::OnHeader(char* bytes, size_t, size_t count, void* self) {
    auto& transfer = *static_cast<CurlTransfer*>(self);
    if (const std::string_view line(bytes, count); line.starts_with("HTTP/")) {
        ReadStatusLine(line, transfer.response);
        transfer.onProgress(HttpProgress::Downloading);
    }
    // libcurl keeps the headers in memory, so they count towards the maximum size of the answer.
    return transfer.CountTowardsSizeLimit(count + headerOverhead) ? count : CURL_WRITEFUNC_ERROR;
}

size_t CurlTransfer::OnBody(char* bytes, size_t, size_t count, void* self) {
    auto& transfer = *static_cast<CurlTransfer*>(self);
    if (!transfer.CountTowardsSizeLimit(count))
        return CURL_WRITEFUNC_ERROR;
    transfer.response.body.append(bytes, count);
    return count;
}

bool CurlTransfer::CountTowardsSizeLimit(size_t count) {
    answerSize += count;
    return answerSize <= request.maxAnswerSize;
}

HttpResponse CurlTransfer::TakeResponse(CURLcode result) {
    if (result == CURLE_OK)
        return std::move(response);

    const std::string detail = errorDetail[0] ? errorDetail.data() : curl_easy_strerror(result);
    HttpResponse failure{.outcome = HttpOutcome::Error, .status = response.status, .errorDetail = detail};
    // libcurl only limits the time for connecting. The callers of `HttpClient` limit the time of the whole request.
    if (result == CURLE_OPERATION_TIMEDOUT)
        failure.outcome = HttpOutcome::ConnectionTimedOut;
    else if (result == CURLE_COULDNT_CONNECT || result == CURLE_COULDNT_RESOLVE_HOST)
        failure.error = "The game can't connect. Please check that you're online.";
    else if (result == answerTooLongCode)
        failure.error = "The server's answer is too long.";
    else if (IsTlsError(result))
        failure.error = std::string(tlsErrorText) + ": " + detail;
    else
        failure.error = "The connection was lost. Please try again.";
    return failure;
}

} // namespace Engine
