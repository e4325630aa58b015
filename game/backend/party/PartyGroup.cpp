#include "game/backend/party/PartyGroup.h"

#include "engine/web/WebRequest.h"
#include "game/backend/account/PfBridge.h"
#include "game/backend/matchmaking/NMMClientSettings.h"
#include "game/backend/matchmaking/RestRequest.h"
#include "game/backend/services/BackendService.h"
#include "game/core/data/Json.h"

#include <algorithm>

namespace
{

// Keys of the group's data. All other keys are members.
constexpr const char* STATUS = "Status";
constexpr const char* CATEGORY = "Category";
constexpr const char* SERVER = "Server";
constexpr const char* WAITING = "Wait";
constexpr const char* CASUAL = "Casual";

void RunScript(const char* inName, Json::Object inParameter, PartyRequests::OnNumber inOnResult = {},
               const std::function<void()>& inOnError = {})
{
	const CloudScriptRequest request{inName, std::move(inParameter), true};
	BackendService::Current().ExecuteCloudScript(
	    request,
	    [onResult = std::move(inOnResult)](const CloudScriptResult& inResult) {
		    if (onResult)
		    {
			    const Json* number = inResult.FunctionResult.Find("Result");
			    onResult(number != nullptr ? static_cast<int>(number->Number().value_or(-1.0)) : -1);
		    }
	    },
	    [inOnError](const BackendError& inError) {
		    if (inOnError)
		    {
			    inOnError();
		    }
		    PfBridge::PlayFabErrorCallback(inError);
	    });
}

} // namespace

// --- The group's data ---

std::optional<PartyServer> PartyServer::Parse(const std::string& inText)
{
	std::vector<std::string> fields(1);
	for (const char letter : inText)
	{
		if (letter == '|')
		{
			fields.emplace_back();
		}
		else
		{
			fields.back() += letter;
		}
	}
	return fields.size() == 5 ? std::optional(PartyServer{fields[0], fields[1], fields[2], fields[3], fields[4]})
	                          : std::nullopt;
}

std::string PartyServer::ToString() const
{
	return IPv4 + "|" + IPv6 + "|" + Port + "|" + LobbyId + "|" + Ticket;
}

bool PartyGroup::Has(const std::string& inPlayerId) const
{
	return std::find(MemberIds.begin(), MemberIds.end(), inPlayerId) != MemberIds.end();
}

PartyGroup PartyGroup::From(const SharedGroupResult& inGroup)
{
	PartyGroup party;
	party.MemberIds = inGroup.MemberIds;
	for (const auto& [key, record] : inGroup.Data)
	{
		if (key == STATUS)
		{
			party.IsSearching = record.Value != WAITING;
		}
		else if (key == CATEGORY)
		{
			party.IsCasual = record.Value == CASUAL;
		}
		else if (key == SERVER)
		{
			party.Server = record.Value;
		}
		else if (const std::optional<PrelobbyUser> user = PrelobbyUser::Parse(record.Value);
		         user && party.Has(user->UserId))
		{
			party.Players.push_back(*user);
		}
	}
	return party;
}

// --- Requests ---

engine::TaskOf<std::string> PartyRequests::AskForNumber()
{
	engine::WebRequestOptions options;
	options.Url = NMMNewMatchmakingSettings::BaseUrl() + BackendService::Current().TitleId() + "/prelobby";
	options.Method = "POST";
	options.Headers = {{"Content-Type", NMMRequestHelper::ContentType},
	                   {"X-Authentication-Client", NMMClientSettings::SessionTicket}};
	engine::WebRequest request(options);
	co_await request;
	const engine::WebResponse& response = request.Answer();
	const std::optional<Json> record = response.Status / 100 == 2 ? Json::Parse(response.Text) : std::nullopt;
	const Json* id = record ? record->Find("Id") : nullptr;
	co_return id != nullptr ? id->ToText() : "";
}

void PartyRequests::Create(const std::string& inId, const PrelobbyUser& inLeader, bool inIsCasual, OnNumber inOnResult)
{
	RunScript("CreatePrelobbyB",
	          {{"PrelobbyId", inId}, {"PlayerData", inLeader.ToString()}, {"Category", inIsCasual ? CASUAL : "Ranked"}},
	          std::move(inOnResult));
}

void PartyRequests::Join(const std::string& inId, const PrelobbyUser& inPlayer, bool inHasRanked, OnNumber inOnResult,
                         std::function<void()> inOnError)
{
	RunScript("JoinPrelobby",
	          {{"PrelobbyId", inId}, {"PlayerData", inPlayer.ToString()}, {"HasRanked", inHasRanked ? "1" : "0"}},
	          std::move(inOnResult), inOnError);
}

void PartyRequests::Leave(const std::string& inId, bool inIsLeader)
{
	RunScript(inIsLeader ? "ClosePrelobby" : "LeavePrelobby", {{"PrelobbyId", inId}});
}

void PartyRequests::Remove(const std::string& inId, const PrelobbyUser& inPlayer, int inPlace)
{
	RunScript("RemoveUserPrelobby",
	          {{"PrelobbyId", inId}, {"ToDeleteUser", inPlayer.UserId}, {"ToDeleteKey", inPlace}});
}

void PartyRequests::Read(const std::string& inId, OnGroup inOnGroup, std::function<void()> inOnError)
{
	BackendService::Current().GetSharedGroupData(
	    {.SharedGroupId = inId, .GetMembers = true},
	    [onGroup = std::move(inOnGroup)](const SharedGroupResult& inGroup) { onGroup(PartyGroup::From(inGroup)); },
	    [onError = std::move(inOnError)](const BackendError&) { onError(); });
}

void PartyRequests::WriteSearching(const std::string& inId)
{
	BackendService::Current().UpdateSharedGroupData({.SharedGroupId = inId, .Data = {{STATUS, "MatchSearch"}}}, {}, {});
}

void PartyRequests::WriteServer(const std::string& inId, const PartyServer& inServer)
{
	BackendService::Current().UpdateSharedGroupData({.SharedGroupId = inId, .Data = {{SERVER, inServer.ToString()}}},
	                                                {}, {});
}
