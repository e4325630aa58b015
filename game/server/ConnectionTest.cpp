/*
 * Points the lobby at this machine's own loopback addresses when the component starts, and then
 * begins to connect with those settings.
 */
#include "game/server/ConnectionTest.h"

#include "engine/core/ComponentType.h"
#include "game/backend/PlayFabLobby.h"
#include "game/net/NetworkSetUp.h"

namespace
{

const engine::Registration<ConnectionTest> REGISTRATION("ConnectionTest");

} // namespace

void ConnectionTest::HandleStarted()
{
	PlayFabLobby::SetServerSettings("127.0.0.1", "::1", DEBUG_START_PORT, "1", {});
	StartTask(PlayFabLobby::ConnectToServer(std::make_shared<ConnectToGameResult>()));
}
