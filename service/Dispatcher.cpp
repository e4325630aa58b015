#include "service/Dispatcher.h"

#include "engine/core/Log.h"
#include "game/defs/match/NetHashLoader.h"
#include "service/Backend.h"
#include "service/Secrets.h"
#include "service/calls/Call.h"
#include "service/calls/Errors.h"
#include "service/matchmaking/Routes.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace service
{

namespace
{

HttpResponse AsAnswer(int inStatus, std::string inText)
{
	return {inStatus, std::make_shared<const std::string>(std::move(inText))};
}

HttpResponse AsAnswer(const ApiError& inError)
{
	const Document body = {
	    {"Code", static_cast<int>(inError.Code)}, {"Name", ErrorName(inError.Code)}, {"Message", inError.what()}};
	return AsAnswer(HttpStatusOf(inError.Code), body.dump());
}

// Removes and returns the first segment: "a/b/c" gives "a", and leaves "b/c".
std::string_view TakePiece(std::string_view& inOutPath)
{
	const std::size_t slash = std::min(inOutPath.find('/'), inOutPath.size());
	const std::string_view piece = inOutPath.substr(0, slash);
	inOutPath.remove_prefix(std::min(slash + 1, inOutPath.size()));
	return piece;
}

void CheckTitle(const Backend& inBackend, std::string_view inTitle)
{
	const std::optional<TitleState> state = inBackend.GameContent.FindTitle(inTitle);
	if (!state)
	{
		throw ApiError(ErrorCode::InvalidTitleId, "unknown title");
	}
	if (*state != TitleState::Open)
	{
		throw ApiError(*state == TitleState::Closed ? ErrorCode::APIRequestsDisabledForTitle : ErrorCode::TitleDeleted,
		               "the title is served no more");
	}
}

PlayerId Authenticate(Backend& inBackend, const Call& inCall, const HttpRequest& inRequest, Milliseconds inNow)
{
	if (inCall.Caller == CallFor::Anybody)
	{
		return 0;
	}
	const std::string_view ticket = inRequest.Header("X-Authentication-Client");
	const PlayerId player = ticket.empty() ? 0 : inBackend.ActiveSessions.Find(ticket, inNow);
	const std::string_view key = inRequest.Header("X-Authentication-Server");
	const bool isServer = player == 0 && inCall.Caller == CallFor::PlayerOrServer && !key.empty() &&
	                      Secrets::ConstantTimeEquals(key, inBackend.Keys.Title);
	if (player == 0 && !isServer)
	{
		throw ApiError(ErrorCode::NotLoggedIn, "the caller is not logged in");
	}
	return player;
}

bool IsRequestId(std::string_view inText)
{
	constexpr std::size_t LONGEST = 64;
	return !inText.empty() && inText.size() <= LONGEST &&
	       std::all_of(inText.begin(), inText.end(), [](char inSign) { return inSign > ' ' && inSign < 0x7F; });
}

HttpResponse HandleCall(Backend& inBackend, std::string_view inTitle, std::string_view inName,
                        const HttpRequest& inRequest)
{
	const Call* call = FindCall(inName);
	if (call == nullptr || inRequest.Method != "POST")
	{
		throw ApiError(ErrorCode::NotFound, "unknown operation");
	}
	const RequestContext context = inBackend.CreateContext();
	const PlayerId player = Authenticate(inBackend, *call, inRequest, context.Now);
	const std::string_view ticket = inRequest.Header("X-Authentication-Client");
	const std::string_view requestId = inRequest.Header("X-Request-Id");
	const bool isRepeatable = player != 0 && IsRequestId(requestId);
	if (isRepeatable)
	{
		if (std::optional<std::string> kept = inBackend.ActiveSessions.FindResponse(ticket, requestId))
		{
			return AsAnswer(200, *std::move(kept));
		}
	}
	std::string answer = call->Run({inBackend, context, player, inTitle, inRequest.Header("Host"),
	                                inRequest.ClientAddress, inRequest.Header(NetHashLoader::Header)},
	                               inRequest.Body);
	// Idempotency: only the responses to writes are cached, because repeating a read does no harm.
	if (isRepeatable && inBackend.Data.HasRequestWritten())
	{
		inBackend.ActiveSessions.CacheResponse(ticket, requestId, answer);
	}
	return AsAnswer(200, std::move(answer));
}

HttpResponse Route(Backend& inBackend, const HttpRequest& inRequest)
{
	std::string_view path = inRequest.Path;
	path.remove_prefix(path.starts_with('/') ? 1 : 0);
	if (path == "origin")
	{
		return HandleOrigin(inBackend, inRequest);
	}
	if (TakePiece(path) != "v1")
	{
		throw ApiError(ErrorCode::NotFound, "not found");
	}
	const std::string_view title = TakePiece(path);
	if (title == "build")
	{
		return HandleBuild(inBackend, path, inRequest);
	}
	CheckTitle(inBackend, title);
	if (path.starts_with("call/"))
	{
		return HandleCall(inBackend, title, path.substr(5), inRequest);
	}
	return HandleRoute(inBackend, title, path, inRequest);
}

} // namespace

HttpResponse StorageFailure()
{
	return AsAnswer(ApiError(ErrorCode::StorageFailed, "the changes could not be stored"));
}

HttpResponse HandleRequest(Backend& inBackend, const HttpRequest& inRequest)
{
	try
	{
		try
		{
			HttpResponse answer = Route(inBackend, inRequest);
			inBackend.Data.EndRequest(true);
			return answer;
		}
		catch (const ReplyWithRollback& reply)
		{
			inBackend.Rollback();
			return AsAnswer(200, reply.what());
		}
		catch (const ApiError& error)
		{
			inBackend.Rollback();
			return AsAnswer(error);
		}
		catch (const std::exception& error)
		{
			// Storage errors and bugs.
			engine::Log::Error("The request " + std::string(inRequest.Path) + " failed: " + error.what());
			inBackend.Rollback();
			return StorageFailure();
		}
	}
	catch (const std::exception& error)
	{
		engine::Log::Error(std::string("A failed request could not be rolled back: ") + error.what());
		return StorageFailure();
	}
}

} // namespace service
