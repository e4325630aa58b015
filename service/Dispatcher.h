#pragma once

#include "service/http/HttpServer.h"

namespace service
{

struct Backend;

// One request, with all that it changes or nothing of it.
HttpResponse HandleRequest(Backend& inBackend, const HttpRequest& inRequest);
HttpResponse StorageFailure();

} // namespace service
