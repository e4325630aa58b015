#include "apps/heist/Options.h"
#include "apps/heist/Roles.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/net/Network.h"
#include "game/net/NetworkSetUp.h"
#include "game/net/schema/NetScenes.h"
#include "game/net/schema/SchemaCatalogue.h"

#include <cstdio>

int RunDedicatedServer(const Options& inOptions)
{
	inOptions.RefuseOthers({"server", "headless", "port", "map", "speed"});
	engine::Log::SetProcessName("server");
	SetUpNetwork();

	engine::EndPoint local;
	local.Port = static_cast<std::uint16_t>(inOptions.Number("port", DEFAULT_PORT));
	engine::Network::StartServer(local);
	engine::Frame::Run(engine::Time::SERVER_FRAME);
	if (!engine::Network::IsRunning())
	{
		return 1;
	}
	engine::Network::LoadScene(inOptions.Text("map", NetScenes::HarborBank));
	engine::Log::Information("Listens at " + engine::Network::LocalEndPoint().ToString());
	engine::Frame::RunUntilQuit(engine::Network::STEPS_PER_SECOND, inOptions.Number("speed", 1.0));

	EndNetwork();
	engine::Scenes::Clear();
	return engine::Application::Status();
}

int PrintNetHash(const Options&)
{
	std::puts(SchemaCatalogue::Hash().c_str());
	return 0;
}
