#pragma once

#include "game/server/host/MainContext.h"

// The packages of the server's start-up, and the views that they know.

class PlayFabDedicatedServerView final : public engine::Component, public View
{
};

// Settings, start and end, the log; takes everybody to the lobby.
class PlayFabServerManager final : public ContextPackage
{
public:
	void MapBindings(CommandBinder& outCommands, InjectionBinder& outInjection, MediationBinder& outMediation) override;

private:
	engine::Task LoadLobby();
};

// The network's part of the settings.
class NetSessioningData final : public engine::Component
{
};

class NetAuthorizationView final : public engine::Component, public View
{
};

class NetAuthorizationMediator
{
};

// Who the players are.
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
