#include "game/server/roster/NMMJoinHandler.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/net/Connection.h"
#include "game/backend/matchmaking/NMMServerRequestDispatcher.h"
#include "game/backend/matchmaking/NMMServerSettings.h"
#include "game/backend/matchmaking/ThrottledLog.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/TicketProof.h"
#include "game/net/schema/tokens/NetDisconnectToken.h"
#include "game/server/host/ServerSettingsData.h"
#include "game/server/lobby/LobbyState.h"
#include "game/server/roster/ClientManager.h"

#include <algorithm>

using engine::Log;
using GameDefs::GameMode;

namespace
{

void LogStep(const std::string& inText)
{
	ThrottledLog::Information("NMM: " + inText);
}

const char* YesNo(bool inValue)
{
	return inValue ? "True" : "False";
}

// The settings for each of matchmaking's mode names. Map is nullptr if the name alone does not determine it.
struct ModeRow
{
	const char* Name;
	const char* Map;
	void (*Configure)();
};

constexpr const char* CASUAL_RANDOM = "CASUAL_RANDOM";

constexpr ModeRow MODES[] = {
    {"TEST", "HarborBank", [] {}},
    {"MRB", "MeridianBank", [] {}},
    {"SML", "StripMall", [] {}},
    {"GMV", "GemVault", [] { GameMode::SetModeType(GameMode::GameModeType::Horde); }},
    {CASUAL_RANDOM, nullptr, [] { GameMode::SetIsCasual(true); }},
    {"Random", nullptr, &NMMJoinHandler::AssignRandomMap},
    {"EasyQuickMatch", "HarborBank",
     [] {
	     GameMode::SetIsCasual(true);
	     GameMode::SetIsEasyCasual(true);
     }},
    {"STRESS_TEST", "HarborBank", [] {}},
    {"Tutorial", "HarborBank", [] { GameMode::SetIsTutorial(true); }},
};

void ChooseCasualMap(int inRoundCounter, int inIsNextInLine, bool inIsAssigningCounters)
{
	if (!inIsAssigningCounters && !GameMode::LevelToLoad().empty())
	{
		LogStep("Not setting map to load.");
		return;
	}
	GameMode::SetLevelToLoad(GameMode::NextLevelToLoad(inRoundCounter, inIsNextInLine >= 1));
	LogStep("Assigning map indices, setting map to load: " + std::to_string(inRoundCounter) + ", inIsNextInLine: " +
	        std::to_string(inIsNextInLine) + " : inAssignCounters: " + YesNo(inIsAssigningCounters) +
	        ", GameMode.LevelToLoad: " + GameMode::LevelToLoad());
}

} // namespace

// --- Tickets ---

engine::Task NMMJoinHandler::NMMHandleJoin(engine::Ref<engine::Connection> inConnection,
                                           engine::Ref<ClientHolder> inClient)
{
	if (!CheckClientLobbyIdAndPossiblyDisconnect(*inClient, *inConnection))
	{
		co_return;
	}
	co_await NMMRedeemTicketAndAssignServerSettings(inClient, inConnection);
}

bool NMMJoinHandler::CheckClientLobbyIdAndPossiblyDisconnect(const ClientHolder& inClient,
                                                             engine::Connection& outConnection)
{
	const std::string& lobbyId = NMMServerSettings::LobbyId;
	LogStep("Checking if client lobbyId matches server lobbyId: client lobbyId: " + inClient.m_LobbyId +
	        ", server lobbyId: " + lobbyId);
	if (inClient.m_LobbyId.empty() || lobbyId.empty() || inClient.m_LobbyId == lobbyId)
	{
		return true;
	}
	LogStep("Client and server lobbyId are not equal, disconnecting player!");
	ClientManager::DisconnectClient(&outConnection,
	                                NetDisconnectToken("Client lobbyId does not match with server lobbyId!"));
	return false;
}

engine::Task NMMJoinHandler::NMMRedeemTicketAndAssignServerSettings(engine::Ref<ClientHolder> inClient,
                                                                    engine::Ref<engine::Connection> inConnection)
{
	const auto result = std::make_shared<NMMRedeemTicketResultHolder>();
	LogStep("CheckNMMClientMatchmakingTicket: starting...");
	co_await CheckNMMClientMatchmakingTicket(
	    engine::Ref<engine::Component>(ClientManager::Instance()),
	    TicketProof::WithChannel(inClient->m_MatchmakeTicket, inConnection->ChannelBinding()), inConnection,
	    inClient->m_PlayFabID, result);
	LogStep("CheckNMMClientMatchmakingTicket: waiting for result...");
	LogStep("CheckNMMClientMatchmakingTicket: completed.");
	if (result->m_Failed)
	{
		LogStep("CheckNMMClientMatchmakingTicket: failed!!!");
	}
	else if (!result->m_IsValid)
	{
		LogStep("CheckNMMClientMatchmakingTicket: ticket is not valid! Client will be disconnected!");
		ClientManager::DisconnectClient(inConnection.Get(), NetDisconnectToken("Matchmaking ticket is not valid!"));
	}
	else if (inClient) // the player may have left meanwhile
	{
		AssignServerSettings(*inClient, *result);
	}
}

engine::Task NMMJoinHandler::CheckNMMClientMatchmakingTicket(engine::Ref<engine::Component> inRunner,
                                                             std::string inTicket,
                                                             engine::Ref<engine::Connection> inConnection,
                                                             std::string inPlayFabId, Result outResult)
{
	co_await NMMServerRequestDispatcher::SendRedeemTicketRequest(std::move(inRunner), NMMServerSettings::TitleId,
	                                                             NMMServerSettings::LobbyId, std::move(inTicket),
	                                                             std::move(inPlayFabId), outResult);
	if (outResult->m_IsValid)
	{
		LogStep("Redeem ticket is valid.");
		co_return;
	}
	LogStep("Redeem ticket is not valid, disconnecting player!");
	ClientManager::DisconnectClient(inConnection.Get(), NetDisconnectToken("Redeem ticket is not valid!"));
}

void NMMJoinHandler::AssignServerSettings(ClientHolder& outClient, const NMMRedeemTicketResultHolder& inResult)
{
	NMMAssignSideFromRedeemResponse(outClient, inResult.m_Team);
	outClient.m_IsRedeemed = true;
	if (ClientManager* roster = ClientManager::Instance())
	{
		++roster->RedeemedClientCount;
		LogStep("Incremented RedeemedClientCount to: " + std::to_string(roster->RedeemedClientCount));
	}
	if (LobbyState::HasChosenLevel())
	{
		return;
	}
	LogStep("Setting gamemode from redeem ticket result, using  gamemode: " + inResult.m_GameMode +
	        ", map: " + inResult.m_Map + ", mapRepeatIndex: " + std::to_string(inResult.m_MapRepeatIndex) + "!");
	LogStep("Setting gamemode to: " + inResult.m_GameMode);
	NMMServerSettings::GameMode = inResult.m_GameMode;
	LogStep("Setting up game mode without map indices.");
	SetUpGameMode(inResult.m_GameMode, 0, 0, false);
	if (inResult.m_ExtraSet)
	{
		LogStep("Extra set, setting  mapRepeatIndex to: " + std::to_string(inResult.m_MapRepeatIndex) +
		        ", m_IsNextInLine: " + std::to_string(inResult.m_IsNextInLine));
		NMMSetGamemodeAndMap(inResult.m_GameMode, inResult.m_MapRepeatIndex, inResult.m_IsNextInLine);
	}
}

void NMMJoinHandler::NMMAssignSideFromRedeemResponse(ClientHolder& outClient, const std::string& inSide)
{
	outClient.m_MatchmakingSide = MatchmakingSide::SideUnknown;
	if (inSide.empty())
	{
		LogStep("NMMAssignSideFromRedeemResponse: side string is empty!");
		return;
	}
	if (inSide == "a" || inSide == "A")
	{
		outClient.m_MatchmakingSide = MatchmakingSide::SideA;
	}
	else if (inSide == "b" || inSide == "B")
	{
		outClient.m_MatchmakingSide = MatchmakingSide::SideB;
	}
	LogStep("NMMAssignSideFromRedeemResponse: assigned side for client: " +
	        std::string(engine::EnumName(outClient.m_MatchmakingSide)));
}

engine::Task NMMJoinHandler::SetTags(int)
{
	co_await engine::NextFrame();
}

// --- Mode and map ---

void NMMJoinHandler::NMMSetGamemodeAndMap(const std::string& inMode, int inMapRepeatIndex, int inIsNextInLine)
{
	NMMServerSettings::MapRepeatIndex = inMapRepeatIndex;
	NMMServerSettings::IsNextInLine = inIsNextInLine;
	SetUpGameMode(inMode, inMapRepeatIndex, inIsNextInLine, true);
}

bool NMMJoinHandler::SetUpGameMode(const std::string& inMode, int inRoundCounter, int inIsNextInLine,
                                   bool inIsAssigningCounters)
{
	const auto* row =
	    std::find_if(std::begin(MODES), std::end(MODES), [&](const ModeRow& inRow) { return inRow.Name == inMode; });
	const bool isKnown = row != std::end(MODES);
	if (isKnown)
	{
		if (row->Map != nullptr)
		{
			GameMode::SetLevelToLoad(row->Map);
		}
		if (inMode == CASUAL_RANDOM)
		{
			ChooseCasualMap(inRoundCounter, inIsNextInLine, inIsAssigningCounters);
		}
		row->Configure();
	}
	ClientManager::SetGamemodeAndMapSet(isKnown);
	Log::Warning("In GameMode: " + inMode + ", LevelToLoad: " + GameMode::LevelToLoad() +
	             ", IsCasual: " + YesNo(GameMode::IsCasual()) + ", IsEasyCasual: " + YesNo(GameMode::IsEasyCasual()) +
	             ", IsTutorial: " + YesNo(GameMode::IsTutorial()) + ", GamemodeAndMapSet: " + YesNo(isKnown));
	return isKnown;
}

void NMMJoinHandler::AssignRandomMap()
{
	const auto& maps = ServerSettingsData::MapNames;
	GameMode::SetLevelToLoad(
	    std::string(maps[static_cast<std::size_t>(engine::Random::Range(0, static_cast<int>(maps.size())))]));
}
