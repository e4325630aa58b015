#pragma once

#include "game/server/host/MainContext.h"

// The packages of the server's start-up, and their views.

class PlayFabDedicatedServerView final : public engine::Component, public View
{
};

struct PlayFabDedicatedServer
{
	static constexpr const char* GET_MISSION_FUNCTION_NAME = "GetMission"; // unknown to the backend
};

// Binds the settings, the log, and the signals for start and shutdown; then loads the lobby.
class PlayFabServerManager final : public ContextPackage
{
public:
	void MapBindings(CommandBinder& outCommands, InjectionBinder& outInjection, MediationBinder& outMediation) override;

private:
	engine::Task LoadLobby();
};

// The network's part of the settings; empty.
class NetSessioningData final : public engine::Component
{
};

class NetAuthorizationView final : public engine::Component, public View
{
};

class NetAuthorizationMediator
{
};

// Binds the signals for connections and authorization.
class NetAuthorization final : public ContextPackage
{
public:
	void MapBindings(CommandBinder& outCommands, InjectionBinder& outInjection, MediationBinder& outMediation) override;
};

class ChatServerManager final : public ContextPackage
{
};

class PlayFabContextManager final : public ContextPackage
{
};
