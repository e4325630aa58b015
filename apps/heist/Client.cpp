#include "apps/heist/ClientProcess.h"
#include "apps/heist/MatchReporter.h"
#include "apps/heist/Options.h"
#include "apps/heist/Roles.h"
#include "apps/heist/Terminal.h"
#include "engine/core/Storage.h"
#include "engine/render/Window.h"
#include "game/server/diagnostics/ConnectionLog.h"
#include "game/settings/options/SettingsManager.h"

int RunClient(const Options& inOptions)
{
	inOptions.RejectUnknownOptions(
	    {"client", "address", "port", "service", "player", "name", "speed", "width", "height"});
	engine::Storage::SetFolder(inOptions.Text("player", engine::Storage::Folder()));
	Terminal::KeepLogIn(engine::Storage::Folder() + "/log.txt");
	const bool hasAccount = ClientProcess::ChooseServer(inOptions);
	if ((hasAccount && !ClientProcess::CanStoreLogin()) || !ClientProcess::OpenWindow(inOptions, inOptions.Window()))
	{
		return Terminal::ERROR_SHOWN;
	}
	if (engine::Window::IsOffscreen())
	{
		Terminal::ShowError(ClientProcess::NO_DISPLAY);
		return Terminal::ERROR_SHOWN;
	}
	// The default settings of a new player depend on the graphics device.
	Settings::SettingsManager::Init();
	MatchReporter& player = ClientProcess::CreatePlayer();
	player.Holder().AddComponent<ConnectionLog>();
	ClientProcess::ConnectInputDevices();
	ClientProcess::EnterGame(player, hasAccount);
	return ClientProcess::Play(60.0, inOptions.Speed(), engine::Frame::TimeStep::Variable);
}
