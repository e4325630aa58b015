/*
 * Builds a match server's REST requests, sends them, and writes the outcome to a result shared
 * with the caller. A server registers first: the response handler stores the lobby ID in
 * NMMServerSettings as well as in the result, and the calls for heartbeat, closing, tickets and
 * rematch take such an ID as an argument. Most tasks make one RunRestRequest call with a handler,
 * but closing a lobby is a coroutine that checks the lobby before each DELETE. The handlers set
 * m_Completed even on failure, so callers must read m_Failed too.
 */
#include "game/backend/matchmaking/NMMServerRequestDispatcher.h"

#include "engine/core/Log.h"
#include "game/backend/matchmaking/NMMServerSettings.h"
#include "game/backend/matchmaking/ThrottledLog.h"
#include "game/core/data/JsonRecord.h"
#include "game/core/text/TextValues.h"

#include <algorithm>
#include <cctype>
#include <stdexcept>

using engine::Log;

namespace
{

// Heartbeat and unregister share this path and differ only in the HTTP method. Title T1 and lobby
// 42 give T1/lobby/42.
std::string LobbyPath(const std::string& inTitleId, const std::string& inLobbyId)
{
	return inTitleId + "/lobby/" + inLobbyId;
}

// For requests that must return a body: an empty text fails even with status 200, and so does 204.
// Responses to DELETE may lack a body, so HandleUnregisterServerResponse has its own check.
bool HasFailed(const engine::WebResponse& inResponse)
{
	return inResponse.Text.empty() || !inResponse.Error.empty() ||
	       (inResponse.Status != 200 && inResponse.Status != 201);
}

// Returns nullopt for an invalid response.
template <class T>
std::optional<T> ReadAnswer(const engine::WebResponse& inResponse)
{
	// Only JsonError is turned into nullopt; other exceptions pass through. The status is not
	// looked at, so callers combine this with HasFailed.
	try
	{
		return JsonRecord::Parse<T>(inResponse.Text);
	}
	catch (const JsonError&)
	{
		return std::nullopt;
	}
}

void LogRedeem(const std::string& inText)
{
	ThrottledLog::Information("NMM: Server Redeem Ticket: " + inText);
}

} // namespace

// --- Requests ---

RequestDescription NMMServerRequestFactory::Prepare(RequestMethod inMethod)
{
	RequestDescription request{.Method = inMethod, .Parameters = {}};
	request.AddHeader("Cache-Control", NMMRequestHelper::CacheControl);
	// The key is read when the request is built, so it must be set by then. SendCloseLobbyRequest
	// builds its request once and uses the same header for all its attempts.
	request.AddHeader("X-Authentication-Server", NMMServerSettings::SecretKey);
	request.AddHeader("Accept", NMMRequestHelper::ContentType);
	if (inMethod != RequestMethod::GET)
	{
		request.AddHeader("Content-Type", NMMRequestHelper::ContentType);
	}
	return request;
}

RequestDescription NMMServerRequestFactory::PrepareGetLobbyInfoRequest()
{
	return Prepare(RequestMethod::GET);
}

RequestDescription NMMServerRequestFactory::PrepareUnregisterServerRequest()
{
	return Prepare(RequestMethod::DELETE);
}

RequestDescription NMMServerRequestFactory::PrepareRegisterServerRequest(const std::string& inGameMode,
                                                                         const std::string& inRegion,
                                                                         const std::string& inIPv4,
                                                                         const std::string& inIPv6,
                                                                         const std::string& inPort)
{
	RequestDescription request = Prepare(RequestMethod::POST);
	// The port arrives as text but goes into the body as a number.
	int port = 0;
	DataParsing::ParseInt(inPort, port);
	request.AddBody(Json(Json::Object{{"Build", NMMServerRequestDispatcher::DefaultBuild},
	                                  {"GameMode", inGameMode},
	                                  {"Region", inRegion},
	                                  {"ServerIPv4", inIPv4},
	                                  {"ServerIPv6", inIPv6},
	                                  {"ServerPort", port}})
	                    .Write());
	return request;
}

RequestDescription NMMServerRequestFactory::PrepareRedeemTicketRequest(const std::string& inLobbyId,
                                                                       const std::string& inTicket,
                                                                       const std::string& inPlayerId)
{
	RequestDescription request = Prepare(RequestMethod::POST);
	request.AddBody(Json(Json::Object{{"LobbyId", inLobbyId}, {"Ticket", inTicket}, {"PlayerId", inPlayerId}}).Write());
	return request;
}

// Pairs players and sides by index and writes the sides in upper case: IDs a and b with sides red
// and Blue become slots for a in RED and b in BLUE. Two IDs with one side throw, so no player is
// sent without a matching entry.
Json NMMServerRequestFactory::GenerateSlots(const std::vector<std::string>& inPlayerIds,
                                            const std::vector<std::string>& inPlayerSides)
{
	// This comes before the checks of the sides, so a call without players never throws, whatever
	// inPlayerSides contains.
	if (inPlayerIds.empty())
	{
		return Json::List();
	}
	// The size check below would catch this case too; it is separate only for its message.
	if (inPlayerSides.empty())
	{
		throw std::invalid_argument("InPlayerSides is not valid.");
	}
	if (inPlayerIds.size() != inPlayerSides.size())
	{
		throw std::invalid_argument("Number of sides doesn't match number of players!");
	}
	Json::List slots;
	for (std::size_t i = 0; i < inPlayerIds.size(); ++i)
	{
		std::string side = inPlayerSides[i];
		// The letter is taken as unsigned char because std::toupper is undefined for negative
		// values other than EOF, which a plain char can hold for non-ASCII text.
		std::transform(side.begin(), side.end(), side.begin(),
		               [](unsigned char inLetter) { return static_cast<char>(std::toupper(inLetter)); });
		slots.push_back(Json::Object{{"PlayerId", inPlayerIds[i]}, {"Team", side}});
	}
	return slots;
}

RequestDescription NMMServerRequestFactory::PreparePutRematchRequest(const std::string& inBuild,
                                                                     const std::string& inGameMode,
                                                                     const std::string& inRegion,
                                                                     const std::vector<std::string>& inPlayerIds,
                                                                     const std::vector<std::string>& inPlayerSides,
                                                                     const NMMExtraData& inExtra)
{
	RequestDescription request = Prepare(RequestMethod::PUT);
	// GenerateSlots may throw while the body is being built, in which case no request is returned.
	request.AddBody(Json(Json::Object{{"Build", inBuild},
	                                  {"GameMode", inGameMode},
	                                  {"Region", inRegion},
	                                  {"Slots", GenerateSlots(inPlayerIds, inPlayerSides)},
	                                  {"Extra", Json::Object{{"Map", inExtra.Map},
	                                                         {"MapRepeatIndex", inExtra.MapRepeatIndex},
	                                                         {"IsNextInLine", inExtra.IsNextInLine}}}})
	                    .Write());
	return request;
}

// --- Responses ---

void NMMServerRequestDispatcher::HandleRegisterServerResponse(const engine::WebResponse& inResponse,
                                                              NMMRegisterServerResultHolder& outResult)
{
	const std::optional<NMMLobbyResponseData> data = ReadAnswer<NMMLobbyResponseData>(inResponse);
	outResult.m_Completed = true;
	// The order matters: !data has to come before data->LobbyId. A response with status 200 but no
	// lobby ID counts as failed, since the server could not address its lobby without one.
	outResult.m_Failed = HasFailed(inResponse) || !data || data->LobbyId.empty();
	if (outResult.m_Failed)
	{
		Log::Warning("NMM: Register Server: failed, status code: " + std::to_string(inResponse.Status) + " " +
		             inResponse.Error);
		return;
	}
	// Reached only on success, so a failed registration leaves any lobby ID stored earlier in
	// place, both in the result and in NMMServerSettings.
	outResult.m_LobbyId = data->LobbyId;
	NMMServerSettings::LobbyId = data->LobbyId;
	Log::Information("NMM: Register Server: LobbyId retrieved and stored: " + data->LobbyId);
}

void NMMServerRequestDispatcher::HandleUnregisterServerResponse(const engine::WebResponse& inResponse,
                                                                NMMResultHolder& outResult)
{
	const int status = inResponse.Status;
	// SendCloseLobbyRequest reads this status after its DELETE: 0 means there was no response and
	// leads to another attempt, while any other value ends its loop.
	outResult.m_Status = status;
	outResult.m_Failed = !inResponse.Error.empty() || (status != 200 && status != 201 && status != 204);
	outResult.m_Completed = true;
	Log::Information("NMM Unregister Server: Status code: " + std::to_string(status));
}

// Fills the result step by step and stops at the first missing part, so a failed result can be
// partly filled. m_IsValid may be true while m_Failed is also true, for example for a valid ticket
// without a team. Admit a player only if m_IsValid is set and m_Failed is not.
void NMMServerRequestDispatcher::HandleRedeemTicketResponse(const engine::WebResponse& inResponse,
                                                            NMMRedeemTicketResultHolder& outResult)
{
	// Nothing below resets a failure found here: a response with status 500 stays failed even if
	// its body parses and calls the ticket valid.
	outResult.m_Failed = HasFailed(inResponse);
	outResult.m_Completed = true;
	LogRedeem("Response raw: " + inResponse.Text);
	const std::optional<NMMRedeemTicketResponseData> data = ReadAnswer<NMMRedeemTicketResponseData>(inResponse);
	if (!data)
	{
		outResult.m_Failed = true;
		return;
	}
	LogRedeem("Ticket is valid: " + std::string(data->TicketIsValid ? "True" : "False") +
	          ", playerId: " + (data->Player ? data->Player->PlayerId : std::string()));
	outResult.m_IsValid = data->TicketIsValid;
	// A rejected ticket is a proper answer, not a failure: with status 200, m_Failed stays false
	// and only m_IsValid tells the caller.
	if (!data->TicketIsValid)
	{
		return;
	}
	if (!data->Lobby)
	{
		outResult.m_Failed = true;
		LogRedeem("Ticket is valid but LobbyData seems to be null!!!");
		return;
	}
	// Extra is optional and its absence is no failure. m_ExtraSet tells a lobby without it from
	// one whose repeat index and IsNextInLine really are 0.
	if (const std::optional<NMMExtraData>& extra = data->Lobby->Extra)
	{
		LogRedeem("LobbyExtraData is set to: " + std::to_string(extra->MapRepeatIndex) +
		          ", isNextInLine: " + std::to_string(extra->IsNextInLine));
		outResult.m_Map = extra->Map;
		outResult.m_MapRepeatIndex = extra->MapRepeatIndex;
		outResult.m_IsNextInLine = extra->IsNextInLine;
		outResult.m_ExtraSet = true;
	}
	outResult.m_GameMode = data->Lobby->GameMode;
	// The team is required, unlike Extra. The game mode and the extra data have already been
	// copied by now and stay in the result.
	if (!data->Player || data->Player->Team.empty())
	{
		outResult.m_Failed = true;
		LogRedeem(data->Player ? "Ticket is valid but PlayerData.Team seems to be null or empty!!!"
		                       : "Ticket is valid but PlayerData seems to be null!!!");
		return;
	}
	outResult.m_Team = data->Player->Team;
}

void NMMServerRequestDispatcher::HandlePutRematchResponse(const engine::WebResponse& inResponse,
                                                          NMMResultHolder& outResult)
{
	outResult.m_Failed = HasFailed(inResponse);
	// Kept so that IsRefused can tell a 4xx, where retrying is pointless, from other failures.
	outResult.m_Status = inResponse.Status;
	Log::Information("NMM: Server Put Rematch: Response raw: " + inResponse.Text);
	const std::optional<NMMMatchmakingReponseData> data = ReadAnswer<NMMMatchmakingReponseData>(inResponse);
	// The comparison is exact and case-sensitive. A 200 with any other Status fails, but IsRefused
	// is then false because the status is not a 4xx.
	if (!data || data->Status != "Waiting")
	{
		Log::Information("NMM: Server Put Rematch: Response does not equal to 'Waiting'!!!");
		outResult.m_Failed = true;
	}
	outResult.m_Completed = true;
}

// --- Tasks ---

engine::Task NMMServerRequestDispatcher::SendRegisterServerRequest(
    Runner inRunner, std::string inTitleId, std::string inIPv4, std::string inIPv6, std::string inPort,
    std::string inRegion, std::string inGameMode, std::shared_ptr<NMMRegisterServerResultHolder> outResult)
{
	return RunRestRequest(
	    std::move(inRunner), inTitleId + "/lobby",
	    NMMServerRequestFactory::PrepareRegisterServerRequest(inGameMode, inRegion, inIPv4, inIPv6, inPort),
	    [outResult](const engine::WebResponse& inResponse) { HandleRegisterServerResponse(inResponse, *outResult); });
}

// Repeats the DELETE only after a GET has shown that the lobby is still open. Suppose the first
// DELETE closes the lobby but its response is lost: m_Status is 0, the second attempt's GET
// returns 404, and the task ends as a success without a second DELETE. As this is a coroutine, the
// parameters are taken by value so that they outlive each co_await.
engine::Task NMMServerRequestDispatcher::SendCloseLobbyRequest(Runner inRunner, std::string inTitleId,
                                                               std::string inLobbyId,
                                                               std::shared_ptr<NMMResultHolder> outResult)
{
	constexpr int OPEN = 200;
	constexpr int CLOSED = 404;
	constexpr int MAX_ATTEMPTS = 3;
	RequestDescription request = NMMServerRequestFactory::PrepareUnregisterServerRequest();
	// Repeating is left to the loop below, which checks the lobby first.
	request.IsNotIdempotent = true;
	for (int attempt = 1; attempt <= MAX_ATTEMPTS; ++attempt)
	{
		// Not idempotent: the same request ends the match of a lobby that is already closed. So first check whether
		// only the last response was lost, or whether the service has closed the lobby after missed heartbeats.
		const auto lobby = std::make_shared<NMMResultHolder>();
		co_await SendGetLobbyRequest(inRunner, inTitleId, inLobbyId, lobby);
		// Only 200 lets the DELETE go out. 404 means the goal is already reached, so it is a
		// success. Anything else, including status 0 for no response, ends the task as failed,
		// because the state of the lobby is unknown. outResult->m_Status is not set on this path.
		if (lobby->m_Status != OPEN)
		{
			outResult->m_Completed = true;
			outResult->m_Failed = lobby->m_Status != CLOSED;
			co_return;
		}
		// The runner and the request are passed without std::move because a later attempt needs
		// them again.
		engine::Task closing = RunRestRequest(inRunner, LobbyPath(inTitleId, inLobbyId), request,
		                                      [outResult](const engine::WebResponse& inResponse) {
			                                      HandleUnregisterServerResponse(inResponse, *outResult);
		                                      });
		co_await std::move(closing);
		// Any response ends the loop, even a failing one such as 500; m_Failed already holds its
		// outcome. Only a missing response is worth another check.
		if (outResult->m_Status != 0)
		{
			co_return;
		}
	}
}

engine::Task NMMServerRequestDispatcher::SendUnregisterServerRequest(Runner inRunner, std::string inTitleId,
                                                                     std::string inLobbyId,
                                                                     std::shared_ptr<NMMResultHolder> outResult)
{
	return RunRestRequest(
	    std::move(inRunner), LobbyPath(inTitleId, inLobbyId), NMMServerRequestFactory::PrepareUnregisterServerRequest(),
	    [outResult](const engine::WebResponse& inResponse) { HandleUnregisterServerResponse(inResponse, *outResult); });
}

engine::Task NMMServerRequestDispatcher::SendGetLobbyRequest(Runner inRunner, std::string inTitleId,
                                                             std::string inLobbyId,
                                                             std::shared_ptr<NMMResultHolder> outResult)
{
	return RunRestRequest(std::move(inRunner), LobbyPath(inTitleId, inLobbyId),
	                      NMMServerRequestFactory::PrepareGetLobbyInfoRequest(),
	                      [outResult](const engine::WebResponse& inResponse) {
		                      // SendCloseLobbyRequest decides by this status rather than by
		                      // m_Failed, which is also true for a 200 with an empty body.
		                      outResult->m_Status = inResponse.Status;
		                      outResult->m_Failed = HasFailed(inResponse);
		                      outResult->m_Completed = true;
	                      });
}

engine::Task NMMServerRequestDispatcher::SendRedeemTicketRequest(Runner inRunner, std::string inTitleId,
                                                                 std::string inLobbyId, std::string inTicket,
                                                                 std::string inPlayerId,
                                                                 std::shared_ptr<NMMRedeemTicketResultHolder> outResult)
{
	return RunRestRequest(
	    std::move(inRunner), inTitleId + "/matchmaking/redeem_ticket",
	    NMMServerRequestFactory::PrepareRedeemTicketRequest(inLobbyId, inTicket, inPlayerId),
	    [outResult](const engine::WebResponse& inResponse) { HandleRedeemTicketResponse(inResponse, *outResult); });
}

// An ordinary function that returns a task, not a coroutine: the request is built during the call
// itself, so std::invalid_argument reaches the caller directly and not through the task.
engine::Task NMMServerRequestDispatcher::SendPutRematchRequest(Runner inRunner, std::string inTitleId,
                                                               std::string inLobbyId, std::string inGameMode,
                                                               std::string inMap, int inMapRepeatIndex,
                                                               int inIsNextInLine, std::vector<std::string> inPlayerIds,
                                                               std::vector<std::string> inPlayerSides,
                                                               std::shared_ptr<NMMResultHolder> outResult,
                                                               std::string inRegion, std::string inBuild)
{
	// Preset a failure: the next call throws for invalid lists, and the caller must not wait forever.
	outResult->m_Completed = outResult->m_Failed = true;
	// Designated initializers must follow the order in which NMMExtraData declares its fields, so
	// reordering that struct breaks this line.
	const NMMExtraData extra{.IsNextInLine = inIsNextInLine, .Map = inMap, .MapRepeatIndex = inMapRepeatIndex};
	RequestDescription request = NMMServerRequestFactory::PreparePutRematchRequest(inBuild, inGameMode, inRegion,
	                                                                               inPlayerIds, inPlayerSides, extra);
	// The lists are valid, so the preset failure is removed. This has to happen before the request
	// starts; otherwise the caller would take the result for completed and failed while the
	// request is still running.
	outResult->Clear();
	return RunRestRequest(
	    std::move(inRunner), inTitleId + "/rematch/" + inLobbyId, std::move(request),
	    [outResult](const engine::WebResponse& inResponse) { HandlePutRematchResponse(inResponse, *outResult); });
}
