#include "unused/server/diagnostics/ConnectionTest.h"

#include "engine/core/ComponentType.h"
#include "game/backend/matchmaking/PlayFabLobby.h"
#include "game/server/lobby/ServerAddress.h"

namespace
{

const engine::Registration<ConnectionTest> CONNECTION_TEST_REGISTRATION("ConnectionTest");

} // namespace

void ConnectionTest::HandleStarted()
{
	PlayFabLobby::SetServerSettings("127.0.0.1", "::1", DEBUG_START_PORT, "1", {});
	StartTask(PlayFabLobby::ConnectToServer(std::make_shared<ConnectToGameResult>()));
}
