#pragma once

#include "platform/network/http_client.h"

namespace Engine {

/// The real HTTP client: libcurl on the network thread.
std::unique_ptr<HttpClient> CreateCurlHttpClient();

} // namespace Engine
