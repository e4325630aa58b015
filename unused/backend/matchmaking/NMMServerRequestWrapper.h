/*
 * Forwards a match server's registration and its removal to `NMMServerRequestDispatcher`, with no
 * checks or state of its own. Neither method is a coroutine: each returns the dispatcher's task,
 * so awaiting it awaits the request itself.
 */
#pragma once

#include "game/backend/matchmaking/NMMServerRequestDispatcher.h"

// The two requests by which a match server enters and leaves matchmaking. Match servers call the dispatcher directly.
class NMMServerRequestWrapper
{
public:
	using Runner = engine::Ref<engine::Component>;

	// Six strings follow one another, so the compiler does not notice if two are swapped. Keep the
	// order equal to the dispatcher's.
	static engine::Task RegisterServer(Runner inRunner, std::string inTitleId, std::string inIPv4, std::string inIPv6,
	                                   std::string inPort, std::string inRegion, std::string inGameMode,
	                                   std::shared_ptr<NMMRegisterServerResultHolder> outResult)
	{
		return NMMServerRequestDispatcher::SendRegisterServerRequest(
		    std::move(inRunner), std::move(inTitleId), std::move(inIPv4), std::move(inIPv6), std::move(inPort),
		    std::move(inRegion), std::move(inGameMode), std::move(outResult));
	}
	// Needs the lobby ID, not the address and port given at registration.
	static engine::Task UnregisterServer(Runner inRunner, std::string inTitleId, std::string inLobbyId,
	                                     std::shared_ptr<NMMResultHolder> outResult)
	{
		return NMMServerRequestDispatcher::SendUnregisterServerRequest(std::move(inRunner), std::move(inTitleId),
		                                                               std::move(inLobbyId), std::move(outResult));
	}
};
