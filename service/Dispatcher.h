#pragma once

#include "service/http/HttpServer.h"

namespace service
{

struct Backend;

// Handles one request as a transaction: either all of its changes are kept, or none.
HttpResponse HandleRequest(Backend& inBackend, const HttpRequest& inRequest);
HttpResponse StorageFailure();

} // namespace service
