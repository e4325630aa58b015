#pragma once

#include "service/Document.h"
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
	bool HasRest; // an argument follows the name
	HttpResponse (*Run)(const RouteRequest&);
};
std::span<const HttpRoute> AllRoutes();

// Handles all routes except the clients' API calls: those of match servers and of players in matchmaking. inPath is
// what follows the title, without a slash.
HttpResponse HandleRoute(Backend& inBackend, std::string_view inTitle, std::string_view inPath,
                         const HttpRequest& inRequest);
// Routes without a title: which title a build belongs to, and a player's record for the migration to another game.
HttpResponse HandleBuild(Backend& inBackend, std::string_view inBuild, const HttpRequest& inRequest);
HttpResponse HandleOrigin(Backend& inBackend, const HttpRequest& inRequest);

} // namespace service
