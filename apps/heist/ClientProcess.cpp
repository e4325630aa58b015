#include "apps/heist/ClientProcess.h"

#include "apps/heist/MatchReporter.h"
#include "apps/heist/Options.h"
#include "apps/heist/Service.h"
#include "apps/heist/Terminal.h"
#include "engine/audio/AudioDevice.h"
#include "engine/audio/AudioOutput.h"
#include "engine/core/Application.h"
#include "engine/core/ClockOverrides.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/net/EndPoint.h"
#include "engine/render/Window.h"
#include "engine/ui/UiManager.h"
#include "game/backend/account/PfAuthentication.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/matchmaking/PlayFabLobby.h"
#include "game/backend/player/PlayerFields.h"
#include "game/defs/characters/UserInfoHolder.h"
#include "game/hud/touch/LocalPlayerInput.h"
#include "game/menus/lobby/LobbyGUIUpdater.h"
#include "game/net/NetworkSetUp.h"
#include "game/net/schema/NetScenes.h"
#include "game/net/schema/tokens/NetConnectToken.h"
#include "game/server/lobby/LobbyManager.h"

#include <algorithm>
#include <cstdio>
#include <numeric>
#include <random>

namespace
{

// ID of a player without an account. Stays the same for this storage folder.
std::string PlayerId()
{
	std::string id = engine::Preferences::Text("PlayerId");
	if (id.empty())
	{
		std::random_device chance;
		char text[32];
		std::snprintf(text, sizeof(text), "%08X%08X", chance(), chance());
		id = text;
		engine::Preferences::SetText("PlayerId", id);
	}
	return id;
}

// Picks the avatar by the name. Without a profile, all players would have the same one.
int IconFor(const std::string& inName)
{
	constexpr int ICONS = 25;
	return 1 + std::accumulate(inName.begin(), inName.end(), 0, [](int inSum, char inLetter) {
		       return (inSum * 17 + static_cast<unsigned char>(inLetter)) % ICONS;
	       });
}

// Connects straight to a server that runs without a backend.
void UseDirectServer(const Options& inOptions)
{
	const std::string address = inOptions.Text("address", "127.0.0.1");
	if (!engine::EndPoint::ParseAddress(address))
	{
		EndWithUsage("--address takes an IPv4 address such as 127.0.0.1");
	}
	PlayFabLobby::SetDirectServer(address, inOptions.Port());
	UserInfoHolder::CurrentClientPlayFabId = PlayerId();
	WritableAccount::Player.PlayerIconIndex = IconFor(UserInfoHolder::UserName);
}

// `tools/start-time` reads this.
engine::Task TellOfTheMenu()
{
	engine::Until isVisible([] { return engine::UiManager::IsVisible("MainMenu"); });
	co_await isVisible;
	engine::Log::Information("The main menu is visible");
}

// Goes straight into the lobby of a server that runs without a backend.
engine::Task EnterLobby()
{
	engine::Until hasLobby([] { return LobbyManager::Instance() != nullptr; });
	co_await hasLobby;
	// The lobby hides its screens when it starts.
	co_await engine::Seconds(0.2);
	engine::UiManager::Show("Lobby");
	LobbyGUIUpdater::ShowWaitForConnectionGUI();
	LobbyManager::Instance()->HandleConnectToServer();
}

// Quits instead of returning to the menu, which needs an account.
void EndInsteadOfMenu(const std::string& inScene)
{
	if (inScene == NetScenes::Initializer || inScene == NetScenes::SecondLoading)
	{
		engine::Application::Quit();
	}
}

} // namespace

bool ClientProcess::ChooseServer(const Options& inOptions)
{
	UserInfoHolder::UserName = inOptions.Text("name", UserInfoHolder::UserName);
	const bool hasAccount = UseService(inOptions) != nullptr;
	if (!hasAccount)
	{
		UseDirectServer(inOptions);
	}
	// An account's name is not known yet.
	engine::Log::SetProcessName(hasAccount && !inOptions.Has("name") ? "player" : UserInfoHolder::UserName);
	return hasAccount;
}

bool ClientProcess::CanStoreLogin()
{
	if (PfAuthentication::HasLogin())
	{
		return true;
	}
	// The loading screen would blame the connection instead.
	Terminal::ShowError("The account cannot be stored: the file 'login' can be neither read nor created in " +
	                    engine::Storage::Folder());
	return false;
}

bool ClientProcess::OpenWindow(const Options& inOptions, engine::WindowOptions inWindow)
{
	inWindow.PrecompilesShaders = true;
	// A given size implies a window. Otherwise restore the last mode.
	constexpr const char* FULL_SCREEN = "FullScreen";
	inWindow.IsFullScreen = !inOptions.HasSize() && engine::Preferences::Number(FULL_SCREEN, 1) != 0;
	engine::Window::OnFullScreenChanged.Add(
	    [](bool inIsFull) { engine::Preferences::SetNumber(FULL_SCREEN, inIsFull ? 1 : 0); });
	if (!engine::Window::Open(inWindow))
	{
		Terminal::Show(engine::Window::Problem());
		return false;
	}
	return true;
}

MatchReporter& ClientProcess::CreatePlayer()
{
	NetConnectToken::SetDeveloperValue(Secret("HEIST_DEVELOPER_HASH"));
	SetUpNetwork();
	engine::SceneObject& player = engine::SceneObject::Create("Player");
	player.SurviveSceneLoads();
	return player.AddComponent<MatchReporter>();
}

void ClientProcess::ConnectInputDevices()
{
	// Otherwise all new players would be offered the same names, most of them taken.
	engine::Random::Seed(std::random_device()());
	AddLocalPlayerInput();
}

void ClientProcess::EnterGame(MatchReporter& outPlayer, bool inHasAccount)
{
	engine::Scenes::Load(inHasAccount ? NetScenes::Initializer : NetScenes::LobbyGUI);
	if (inHasAccount)
	{
		outPlayer.StartTask(TellOfTheMenu());
	}
	else
	{
		outPlayer.StartTask(EnterLobby());
		engine::Scenes::OnLoaded.Add(EndInsteadOfMenu);
	}
}

int ClientProcess::Play(double inFramesPerSecond, double inSpeed, engine::Frame::TimeStep inTimeStep)
{
	engine::ClockOverrides::SetPlaybackSpeed(std::min(inSpeed, 1.0));
	engine::Frame::RunUntilQuit(inFramesPerSecond, inSpeed, inTimeStep);

	EndNetwork();
	engine::Scenes::Clear();
	engine::AudioOutput::SetDevice(nullptr);
	engine::Window::Close();
	return engine::Application::Status();
}
