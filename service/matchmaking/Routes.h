#pragma once

#include "service/Json.h"
#include "service/http/HttpServer.h"

#include <span>
#include <string_view>

namespace service
{

struct Backend;
struct RouteRequest;

struct HttpRoute
{
	const char* Method;
	const char* Name;
	bool HasRest; // more stands behind the name
	HttpResponse (*Run)(const RouteRequest&);
};
std::span<const HttpRoute> AllRoutes();

// Everything beside the clients' calls: what match servers and matchmaking players ask for. The path stands behind the
// title, without a slash.
HttpResponse HandleRoute(Backend& inBackend, std::string_view inTitle, std::string_view inPath,
                         const HttpRequest& inRequest);
// At the root: which title serves a build, and a player's record for the time after this game.
HttpResponse HandleBuild(Backend& inBackend, std::string_view inBuild, const HttpRequest& inRequest);
HttpResponse HandleOrigin(Backend& inBackend, const HttpRequest& inRequest);

} // namespace service
