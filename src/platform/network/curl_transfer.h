#pragma once

#include "platform/network/http_client.h"

#include <curl/curl.h>

#include <array>

namespace Engine {

/// Sends one request with libcurl, and collects the response. Only for the network thread.
class CurlTransfer {
public:
    CurlTransfer(HttpRequest request, std::function<void(HttpProgress)> onProgress);
    CurlTransfer(const CurlTransfer&) = delete;
    CurlTransfer& operator=(const CurlTransfer&) = delete;
    ~CurlTransfer();

    CURL* Easy() const { return easy; }

    /// Returns the response after libcurl has ended the transfer. `result` is libcurl's code for success or an error.
    HttpResponse TakeResponse(CURLcode result);

private:
    void SetTarget();
    void TrustOnly(std::string& certificate);
    void SetContent();

    static int OnConnected(void* self, char*, char*, int, int);
    static size_t OnHeader(char* bytes, size_t, size_t count, void* self);
    static size_t OnBody(char* bytes, size_t, size_t count, void* self);
    /// Adds `count` bytes to the size of the answer. Returns false if the answer is then too long.
    bool CountTowardsSizeLimit(size_t count);

    HttpRequest request;
    std::function<void(HttpProgress)> onProgress;
    HttpResponse response;
    size_t answerSize = 0;
    int timesSent = 0;

    CURL* easy;
    curl_slist* headers = nullptr;
    curl_slist* connectTo = nullptr;
    std::array<char, CURL_ERROR_SIZE> errorDetail{};
};

} // namespace Engine
