#pragma once

#include "platform/network/http_client.h"

namespace Engine {

/// Creates an HTTP client that uses real connections. It runs libcurl on the network thread.
std::unique_ptr<HttpClient> CreateCurlHttpClient();

} // namespace Engine
