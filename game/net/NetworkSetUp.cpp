/*
 * Connects the game to the network layer at the start of the process and closes the connection at
 * its end.
 */
#include "game/net/NetworkSetUp.h"

#include "engine/net/Network.h"
#include "game/net/schema/NetScenes.h"
#include "game/net/schema/NetSessionInternal_User.h"
#include "game/net/schema/NetTemplates.h"

void SetUpNetwork()
{
	NetTemplates::Register();
	// The global behaviours are given by name, so each string must match the name under which its
	// component is registered, as with "TokenRegister".
	engine::Network::SetUp(
	    {.EnvironmentSetup = NetSessionInternal_User::EnvironmentSetup,
	     .EnvironmentReset = NetSessionInternal_User::EnvironmentReset,
	     .GetSceneIndex = NetScenes_Internal::GetSceneIndex,
	     .GetSceneName = NetScenes_Internal::GetSceneName,
	     .GlobalBehaviours = {"TokenRegister", "NetCreateBulletEventListener", "NetPlayerDamageEventListenner",
	                          "NetFlashEventListenner", "NetInvulnerabilityEventListenner", "NetJammerEventListenner",
	                          "NetAbilitySynchronizationEventListener", "NetThrowingKnifeHitEventListenner",
	                          "NetPlayerLoadedEventListenner", "NetDisconnectEventListener",
	                          "NetDisconnectWarningEventListener"}});
}

void EndNetwork()
{
	// The layer may still be running after this call, so the loop keeps receiving, and blocks the
	// caller, until it reports that it has stopped.
	engine::Network::Shutdown();
	while (engine::Network::IsRunning())
	{
		// Not a whole frame: objects that are still alive on a server would send events, which is refused without a
		// network.
		engine::Network::Receive();
	}
}
