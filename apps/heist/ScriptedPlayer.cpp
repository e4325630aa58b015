#include "apps/heist/Options.h"
#include "apps/heist/Roles.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "game/defs/PlayerGameData.h"
#include "game/net/NetworkSetUp.h"
#include "game/net/entities/ScriptedClient.h"
#include "game/net/schema/tokens/NetConnectToken.h"
#include "game/server/NetHashLoader.h"
#include "game/server/NetPingEventListener.h"
#include "game/server/NetServerInfoEventListener.h"

namespace
{

// The same in every run with this folder.
std::string PlayerId()
{
	std::string id = engine::Preferences::Text("PlayerId");
	if (id.empty())
	{
		engine::RandomSource random(static_cast<std::uint64_t>(engine::Time::WallClockMilliseconds()));
		id = "player" + std::to_string(random.Range(0, 1'000'000'000));
		engine::Preferences::SetText("PlayerId", id);
	}
	return id;
}

engine::Task WalkAbout(ScriptedClient& inClient)
{
	engine::RandomSource random(std::hash<std::string>()(PlayerId()));
	while (true)
	{
		co_await inClient.WalkTo({random.Range(-20.0f, 20.0f), 0.0f, random.Range(-20.0f, 20.0f)});
		inClient.Hold(&BodyWish::IsUsing);
		co_await engine::Seconds(1.0);
		inClient.Release(&BodyWish::IsUsing);
	}
}

std::string WhereTheOthersAre()
{
	std::string text;
	for (const PlayerGameData* player : engine::FindComponents<PlayerGameData>())
	{
		if (player != PlayerGameData::CurrentClient())
		{
			const engine::Vector3 place = player->Holder().Position();
			text += ", sees " + player->PlayerName() + " at " + std::to_string(engine::RoundToInt(place.X)) + " " +
			        std::to_string(engine::RoundToInt(place.Z));
		}
	}
	return text;
}

engine::Task TellOfTheServer()
{
	while (true)
	{
		co_await engine::Seconds(5.0);
		const auto* ping = engine::FindComponent<NetPingEventListener>();
		if (ping != nullptr && engine::Network::IsConnected())
		{
			engine::Log::Information("Ping " + std::to_string(static_cast<int>(ping->Ping())) +
			                         " ms, server revision " + NetServerInfoEventListener::ServerVersion() +
			                         WhereTheOthersAre());
		}
	}
}

} // namespace

int RunScriptedPlayer(const Options& inOptions)
{
	inOptions.RefuseOthers({"client", "headless", "address", "port", "player", "name", "build-hash", "speed"});
	const std::string name = inOptions.Text("name", "Somebody");
	engine::Log::SetProcessName(name);
	engine::Storage::SetFolder(inOptions.Text("player", engine::Storage::Folder()));
	const auto address = engine::EndPoint::ParseAddress(inOptions.Text("address", "127.0.0.1"));
	if (!address)
	{
		EndWithUsage("--address takes four numbers with dots");
	}

	SetUpNetwork();
	engine::Network::StartClient();
	engine::Frame::Run(engine::Time::SERVER_FRAME);

	engine::SceneObject& player = engine::SceneObject::Create("Player");
	player.SurviveSceneLoads();
	auto& client = player.AddComponent<ScriptedClient>();
	client.OnEnded.Add([] { engine::Application::Quit(); });
	engine::EndPoint server;
	server.Address = *address;
	server.Port = static_cast<std::uint16_t>(inOptions.Number("port", DEFAULT_PORT));
	client.Join(server, std::make_shared<NetConnectToken>(
	                        PlayerId(), name, inOptions.Text("build-hash", NetHashLoader::LoadHashFromResource())));
	client.StartTask(WalkAbout(client));
	client.StartTask(TellOfTheServer());
	engine::Frame::RunUntilQuit(engine::Network::STEPS_PER_SECOND, inOptions.Number("speed", 1.0));

	engine::Network::Shutdown();
	engine::Scenes::Clear();
	return engine::Application::Status();
}
