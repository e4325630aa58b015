#pragma once

#include "service/http/HttpServer.h"

namespace service
{

struct Backend;

// One request, with all that it changes or nothing of it.
HttpAnswer Answer(Backend& inBackend, const HttpRequest& inRequest);
HttpAnswer StorageFailure();

} // namespace service
