#include "apps/dev/MatchClips.h"
#include "apps/dev/MatchDiary.h"
#include "apps/dev/MatchScreenshots.h"
#include "apps/dev/Roles.h"
#include "apps/dev/ScriptedMenus.h"
#include "apps/dev/ScriptedPlaythrough.h"
#include "apps/heist/ClientProcess.h"
#include "apps/heist/MatchReporter.h"
#include "apps/heist/Options.h"
#include "apps/heist/Terminal.h"
#include "apps/scripted/ScriptedClient.h"
#include "apps/scripted/ScriptedHeist.h"
#include "engine/audio/AudioOutput.h"
#include "engine/audio/NullAudioDevice.h"
#include "engine/core/Application.h"
#include "engine/core/Device.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/core/Template.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/maths/Scalar.h"
#include "engine/net/Network.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/Window.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiNotice.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/text/TextBase.h"
#include "game/hud/results/EndScreenHUD.h"
#include "game/hud/status/ElementNamesHUD.h"
#include "game/hud/touch/LocalPlayerInput.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/net/schema/NetScenes.h"
#include "game/server/diagnostics/NetPingEventListener.h"
#include "game/server/diagnostics/NetServerInfoEventListener.h"
#include "game/settings/options/SettingsManager.h"
#include "game/settings/options/VideoSettings.h"

#include <algorithm>
#include <optional>

namespace
{

// --- Scripted players ---

// Logs and closes every notification.
engine::Task ReadNotices(ScriptedClient&)
{
	while (true)
	{
		co_await engine::Seconds(1.0);
		for (engine::UiNotice* notice : engine::FindComponents<engine::UiNotice>())
		{
			std::string text;
			for (const engine::Label* label : notice->Holder().GetComponentsInChildren<engine::Label>())
			{
				text += (text.empty() ? "" : " / ") + label->Text();
			}
			engine::Log::Information("Closes the notice: " + text);
			notice->Hide();
		}
	}
}

// Clicks through the tutorial.
engine::Task ReadLesson(ScriptedClient& inClient)
{
	while (true)
	{
		co_await inClient.Press("TutorialContinue");
		co_await engine::Seconds(1.0);
	}
}

std::string DescribePlayerPositions()
{
	std::string text;
	if (const PlayerGameData* self = PlayerGameData::CurrentClient())
	{
		const engine::Vector3 place = self->Holder().Position();
		text = fmt::format(", at {:.1f} {:.1f}", place.X, place.Z);
	}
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

engine::Task TellOfTheServer(ScriptedClient&)
{
	while (true)
	{
		co_await engine::Seconds(5.0);
		const auto* ping = engine::FindComponent<NetPingEventListener>();
		if (ping != nullptr && engine::Network::IsConnected())
		{
			engine::Log::Information("Ping " + std::to_string(static_cast<int>(ping->Ping())) +
			                         " ms, server revision " + NetServerInfoEventListener::ServerVersion() +
			                         DescribePlayerPositions());
		}
	}
}

// Leaves after this many rematches: by the end screen's button, or directly if that screen isn't visible. Without
// rematches, inStay limits the seconds of play.
engine::Task LeaveWhenOver(ScriptedClient& inPlayer, int inRematches, double inStay)
{
	constexpr double SECONDS_TO_READ = 5.0;
	while (true)
	{
		engine::Until isOver([inStay, end = std::optional<double>()]() mutable {
			const GameModeBase* mode = GameManager::CurrentGameMode();
			if (!end && GameManager::IsGameRunning())
			{
				end = engine::Time::Now() + inStay;
			}
			return engine::UiManager::IsVisible(ElementNamesHUD::EndScreen) || (end && engine::Time::Now() > *end) ||
			       (mode != nullptr && mode->GameState() == GameModeBase::GameModeState::Quit);
		});
		co_await isOver;
		engine::Log::Information("The match is over");
		if (inRematches-- > 0)
		{
			engine::Until isNext([] { return GameManager::CurrentGameMode() == nullptr; });
			co_await isNext;
			continue;
		}
		if (engine::UiManager::IsVisible(ElementNamesHUD::EndScreen))
		{
			co_await engine::Seconds(SECONDS_TO_READ);
			co_await inPlayer.Press("Leave", SECONDS_TO_READ);
		}
		else if (auto* screen = engine::FindComponent<EndScreenHUD>())
		{
			screen->OnLeaveGameClicked();
		}
		engine::Until isGone([] { return GameManager::CurrentGameMode() == nullptr; });
		co_await isGone;
	}
}

// Shows performance and network metrics during matches.
void ShowMetrics(const std::string&)
{
	if (engine::FindObject("/HUD") != nullptr)
	{
		engine::Template::Load("HUD/Metrics").Instantiate();
	}
}

// Quits the game this many seconds into a round, by the match clock.
engine::Task LeaveEarly(ScriptedClient&, int inSeconds)
{
	engine::Until isPlaying(&GameManager::IsGameRunning);
	co_await isPlaying;
	const int start = GameManager::CurrentGameMode()->SecondsLeft();
	engine::Until isTime([start, inSeconds] {
		const GameModeBase* mode = GameManager::CurrentGameMode();
		return mode == nullptr || mode->SecondsLeft() <= start - inSeconds;
	});
	co_await isTime;
	engine::Log::Information("Leaves early");
	engine::Application::Quit();
}

// Quits when the client is sent back to the first scene.
void EndWhenLedBack(const std::string& inScene)
{
	static int starts = 0;
	if (inScene == NetScenes::Initializer && ++starts == 2)
	{
		engine::Log::Information("Back in the first scene");
		engine::Application::Quit();
	}
}

// Starts the tasks of a scripted player (UI automation).
void PlayByItself(ScriptedClient& outClient, bool inIsAlone, int inChoice)
{
	outClient.SetChoice(inChoice);
	// One player of each side goes for the drills, the others for everything else.
	outClient.Holder().AddComponent<ScriptedHeist>().SetIsKeen(inChoice == 0);
	outClient.StartTask(ReadLesson(outClient));
	if (inIsAlone)
	{
		outClient.StartTask(TellOfTheServer(outClient));
		engine::Scenes::OnLoaded.Add(EndWhenLedBack);
	}
	outClient.TakeControls();
}

// Saves a screenshot after this much game time, by default 30 s into the first round, and quits.
engine::Task TakePicture(ScriptedClient&, std::string inFile, std::optional<double> inSeconds)
{
	constexpr double SECONDS_INTO_ROUND = 30.0;
	if (!inSeconds)
	{
		engine::Until isPlaying(&GameManager::IsGameRunning);
		co_await isPlaying;
	}
	co_await engine::Seconds(inSeconds.value_or(SECONDS_INTO_ROUND));
	co_await engine::EndOfFrame();
	engine::Application::Quit(engine::DrawDevice::Current()->SaveScreenshot(inFile) ? 0 : 1);
}

// Settings of this process, from the command line.
struct Run
{
	const Options& Asked;
	std::optional<ScriptedPlaythrough::Stage> Road; // of the scripted playthrough
	bool HasAccount = false;
	bool IsHeadless = false;
	bool IsFilmed = false; // captures a time lapse or clips

	// Whether a human plays at a window.
	bool IsSeen() const { return !IsHeadless && !engine::Window::IsOffscreen(); }
	std::string Name() const { return Asked.Text("name", "Anna"); }
};

// Optional feature of a client, started if its option is given.
struct Extra
{
	const char* Option;
	void (*Start)(const Run&, ScriptedClient&);
};

constexpr Extra EXTRAS[] = {
    {"diary", [](const Run&, ScriptedClient& outPlayer) { outPlayer.Holder().AddComponent<MatchDiary>(); }},
    {"metrics", [](const Run&, ScriptedClient&) { engine::Scenes::OnLoaded.Add(ShowMetrics); }},
    {"leave",
     [](const Run& inRun, ScriptedClient& outPlayer) {
	     outPlayer.StartTask(LeaveEarly(outPlayer, static_cast<int>(inRun.Asked.Number("leave", 0.0))));
     }},
};

// Ways to capture images of the game. Only the first one whose option is given is used.
constexpr Extra PICTURES[] = {
    {"screenshot",
     [](const Run& inRun, ScriptedClient& outPlayer) {
	     const auto at = inRun.Asked.Has("at") ? std::optional(inRun.Asked.Number("at", 0.0)) : std::nullopt;
	     outPlayer.StartTask(TakePicture(outPlayer, inRun.Asked.Text("screenshot"), at));
     }},
    {"moments",
     [](const Run& inRun, ScriptedClient& outPlayer) {
	     outPlayer.StartTask(CaptureScreenshots(outPlayer, inRun.Asked.Text("moments")));
     }},
    {"film",
     [](const Run& inRun, ScriptedClient& outPlayer) {
	     outPlayer.StartTask(CaptureTimeLapse(outPlayer, inRun.Asked.Text("film")));
     }},
    {"flashes",
     [](const Run& inRun, ScriptedClient& outPlayer) {
	     outPlayer.StartTask(CaptureFlashes(outPlayer, inRun.Asked.Text("flashes")));
     }},
    {"clips",
     [](const Run& inRun, ScriptedClient& outPlayer) {
	     constexpr int CLIPS = 10;
	     outPlayer.StartTask(KeepClips(outPlayer, inRun.Asked.Text("clips"), CLIPS, inRun.Asked.Has("above")));
     }},
};

bool OpenWindow(const Run& inRun)
{
	const Options& asked = inRun.Asked;
	engine::WindowOptions window = asked.Window();
	window.IsOffscreen = asked.Has("screenshot") || asked.Has("moments") || inRun.IsFilmed || inRun.Road;
	if (asked.Has("flashes"))
	{
		// Small, because every frame is rendered.
		window.Width = 320;
		window.Height = 180;
	}
	return inRun.IsHeadless || ClientProcess::OpenWindow(asked, window);
}

// Returns false if the client can't start, and shows the reason.
bool CanPlay(const Run& inRun)
{
	if ((inRun.HasAccount && !ClientProcess::CanStoreLogin()) || !OpenWindow(inRun))
	{
		return false;
	}
	const bool isAllowed = inRun.IsSeen() || inRun.IsHeadless || inRun.Asked.Has("client");
	if (!isAllowed)
	{
		Terminal::ShowError(
		    "There is no display, and a script plays with this account only with --client or --headless");
	}
	return isAllowed;
}

void SetUpDevice(const Options& inOptions)
{
	if (inOptions.Has("record"))
	{
		engine::Window::RecordSound(inOptions.Text("record"));
	}
	else if (inOptions.Has("diary") && inOptions.Has("headless"))
	{
		engine::AudioOutput::SetDevice(std::make_unique<engine::NullAudioDevice>());
	}
	// The default settings of a new player depend on the graphics device.
	Settings::SettingsManager::Init();
	std::optional<Settings::BasicVideoQuality> quality = inOptions.Quality();
	if (!quality && inOptions.Has("flashes"))
	{
		// Low quality, the default without a graphics card, leaves out the light of most flashes.
		quality = Settings::BasicVideoQuality::High;
	}
	if (quality)
	{
		Settings::VideoSettings::m_Graphics.SetValue(*quality);
		Settings::VideoSettings::UpdateGraphicsSettings();
	}
	if (inOptions.Has("phone"))
	{
		// Only now: the scripted player turns with the mouse, which a phone's default settings don't support.
		engine::Device::Facts().Platform = engine::Platform::Android;
	}
	if (inOptions.Has("language"))
	{
		TextLocalization::TextBase::SetCurrentLanguage(inOptions.Text("language"));
	}
}

void LetScriptPlay(const Run& inRun, ScriptedClient& outPlayer)
{
	const Options& asked = inRun.Asked;
	PlayByItself(outPlayer, inRun.IsHeadless && !inRun.Road, static_cast<int>(asked.Number("choice", 0.0)));
	if (!inRun.Road) // a playthrough reads them itself
	{
		outPlayer.StartTask(ReadNotices(outPlayer));
	}
	if (!asked.Has("moments")) // they end with the final screen
	{
		outPlayer.StartTask(
		    LeaveWhenOver(outPlayer, static_cast<int>(asked.Number("rematches", 0.0)), asked.Number("stay", 1e9)));
	}
	if (engine::Device::IsMobile())
	{
		outPlayer.StartTask(ShowTouchControls());
	}
}

// Starts the script that leads from the menus into matches.
void StartMenuScript(const Run& inRun, ScriptedClient& outPlayer, MatchReporter& outReporter)
{
	if (inRun.Road)
	{
		outPlayer.SetSecondsToLook(inRun.IsHeadless ? 0.0 : 1.5); // for the screenshots
		outPlayer.Holder().AddComponent<ScriptedPlaythrough>().Begin(*inRun.Road, inRun.Name(), outPlayer, outReporter);
	}
	else if (inRun.HasAccount && !inRun.IsSeen())
	{
		outPlayer.StartTask(GoThroughMenus(outPlayer, {.Name = inRun.Name(), .Learns = inRun.Asked.Has("tutorial")},
		                                   static_cast<int>(inRun.Asked.Number("matches", 1.0))));
	}
}

void StartPictures(const Run& inRun, ScriptedClient& outPlayer)
{
	if (inRun.IsHeadless)
	{
		return;
	}
	const auto* asked = std::find_if(std::begin(PICTURES), std::end(PICTURES),
	                                 [&inRun](const Extra& inExtra) { return inRun.Asked.Has(inExtra.Option); });
	if (asked != std::end(PICTURES))
	{
		asked->Start(inRun, outPlayer);
	}
	else if (!inRun.IsSeen())
	{
		const std::string pictures = engine::Storage::Folder() + "/pictures";
		if (!inRun.Road)
		{
			Terminal::Tell("There is no display, so the game plays by itself. Screenshots: " + pictures);
		}
		outPlayer.StartTask(CapturePlaythrough(outPlayer, pictures));
	}
}

void StartPlayer(const Run& inRun, MatchReporter& outReporter)
{
	auto& player = outReporter.Holder().AddComponent<ScriptedClient>();
	if (inRun.IsSeen())
	{
		player.SetChoice(-1);
		ClientProcess::ConnectInputDevices();
	}
	else
	{
		LetScriptPlay(inRun, player);
	}
	StartMenuScript(inRun, player, outReporter);
	for (const Extra& extra : EXTRAS)
	{
		if (inRun.Asked.Has(extra.Option))
		{
			extra.Start(inRun, player);
		}
	}
	StartPictures(inRun, player);
}

} // namespace

int RunDevelopmentClient(const Options& inOptions)
{
	inOptions.RejectUnknownOptions({"client",  "headless",  "address",  "port",       "player",  "name",
	                                "choice",  "speed",     "leave",    "screenshot", "at",      "moments",
	                                "width",   "height",    "phone",    "language",   "metrics", "service",
	                                "matches", "rematches", "tutorial", "stay",       "road",    "diary",
	                                "film",    "flashes",   "clips",    "above",      "record",  "quality"});
	Run run{.Asked = inOptions,
	        .Road = ScriptedPlaythrough::StageNamed(inOptions.Text("road")),
	        .IsHeadless = inOptions.Has("headless"),
	        .IsFilmed = inOptions.Has("film") || inOptions.Has("flashes") || inOptions.Has("clips")};
	engine::Storage::SetFolder(inOptions.Text("player", engine::Storage::Folder()));
	if (!run.IsHeadless && !inOptions.Has("screenshot") && !inOptions.Has("moments") && !run.IsFilmed)
	{
		Terminal::KeepLogIn(engine::Storage::Folder() + "/log.txt");
	}
	run.HasAccount = ClientProcess::ChooseServer(inOptions);
	if (!CanPlay(run))
	{
		return Terminal::ERROR_SHOWN;
	}
	SetUpDevice(inOptions);
	MatchReporter& reporter = ClientProcess::CreatePlayer();
	StartPlayer(run, reporter);
	ClientProcess::EnterGame(reporter, run.HasAccount);
	const bool isEven = run.IsHeadless || run.IsFilmed;
	return ClientProcess::Play(isEven ? 30.0 : 60.0, inOptions.Speed(),
	                           isEven ? engine::Frame::TimeStep::Fixed : engine::Frame::TimeStep::Variable);
}
