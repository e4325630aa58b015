#include "game/server/host/ServerPackages.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "engine/net/Network.h"
#include "game/net/schema/NetScenes.h"
#include "game/server/host/ServerCommands.h"
#include "game/server/host/ServerSettingsData.h"

#include <stdexcept>

namespace
{

const engine::Registration<PlayFabDedicatedServerView> SERVER_VIEW("PlayFabDedicatedServerView");
const engine::Registration<PlayFabServerManager> SERVER("PlayFabServerManager");
const engine::Registration<NetSessioningData> SESSIONING_DATA("NetSessioningData");
const engine::Registration<NetAuthorizationView> AUTHORIZATION_VIEW("NetAuthorizationView");
const engine::Registration<NetAuthorization> AUTHORIZATION("NetAuthorization");
const engine::Registration<ChatServerManager> CHAT("ChatServerManager");
const engine::Registration<PlayFabContextManager> CONTEXT("PlayFabContextManager");

constexpr double PAUSE_BEFORE_LOBBY = 1.0; // seconds

// Returns the scene's only instance.
template <class T>
T& Placed()
{
	T* placed = engine::FindComponent<T>();
	if (placed == nullptr)
	{
		throw std::logic_error(std::string("the server's scene has no ") + typeid(T).name());
	}
	return *placed;
}

} // namespace

void PlayFabServerManager::MapBindings(CommandBinder& outCommands, InjectionBinder& outInjection,
                                       MediationBinder& outMediation)
{
	outInjection.BindForAllContexts(Placed<ServerSettingsData>());
	outMediation.Bind<PlayFabDedicatedServerView, PlayFabDedicatedServer>();
	outCommands.Bind<PlayFabServerStartupSignal, PlayFabServerStartupCommand>();
	outCommands.Bind<PlayFabServerShutdownSignal, PlayFabServerShutdownCommand>();
	outCommands.Bind<LogSignal, LogSignalCommand>();
	outCommands.Bind<PlayFabServerStartupCompleteSignal>();
	outCommands.Bind<DedicatedServerStartSignal>();
	StartTask(LoadLobby());
}

engine::Task PlayFabServerManager::LoadLobby()
{
	co_await engine::Seconds(PAUSE_BEFORE_LOBBY);
	while (!engine::Network::IsRunning())
	{
		co_await engine::NextFrame();
	}
	engine::Network::LoadScene(NetScenes::Lobby3);
}

void NetAuthorization::MapBindings(CommandBinder& outCommands, InjectionBinder& outInjection,
                                   MediationBinder& outMediation)
{
	outInjection.BindForAllContexts(Placed<NetSessioningData>());
	outMediation.Bind<NetAuthorizationView, NetAuthorizationMediator>();
	outCommands.Bind<SetupNetSessioningSignal, SetupNetSessioningCommand>();
	outCommands.Bind<SetupNetSessioningCompleteSignal>();
	outCommands.Bind<ClientDisconnectedSignal>();
	outCommands.Bind<RequestAuthorizationEventSignal>();
	outCommands.Bind<NetClientConnectedSignal>();
	outCommands.Bind<NetClientDisconnectedSignal>();
}
