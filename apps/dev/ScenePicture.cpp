#include "apps/dev/Roles.h"
#include "apps/heist/Options.h"
#include "apps/scripted/SampleAccount.h"
#include "apps/scripted/ScriptedInput.h"
#include "apps/scripted/UiDriver.h"
#include "engine/core/Application.h"
#include "engine/core/Device.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Storage.h"
#include "engine/core/TemporaryFolder.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/Window.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiManager.h"
#include "game/assets/startup/LoadingScreen.h"
#include "game/core/text/TextBase.h"
#include "game/menus/dialogs/UiDialog.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/player/control/PlayerController.h"
#include "game/presentation/cameras/ScreenshotDelay.h"
#include "game/settings/options/SettingsManager.h"
#include "game/settings/options/VideoSettings.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <optional>
#include <sstream>
#include <vector>

namespace
{

// Renders for this many seconds, then saves a screenshot and prints the render times.
bool SaveScenePicture(const std::string& inFile, double inSeconds)
{
	const double end = engine::Time::Now() + inSeconds;
	std::vector<double> milliseconds;
	while (!engine::Application::IsQuitting() && (milliseconds.empty() || engine::Time::Now() < end))
	{
		engine::Frame::Run(1.0 / 30.0);
		milliseconds.push_back(engine::DrawDevice::Current()->Statistics().Milliseconds);
	}
	if (engine::Application::IsQuitting())
	{
		return false;
	}
	const engine::DrawStatistics& cost = engine::DrawDevice::Current()->Statistics();
	std::sort(milliseconds.begin(), milliseconds.end());
	std::printf("%d draw calls, %d triangles; frames took %.2f ms at best, %.2f ms half of the time, %.2f ms at worst, "
	            "and %.2f ms on the GPU\n",
	            cost.DrawCalls, cost.Triangles, milliseconds.front(), milliseconds[milliseconds.size() / 2],
	            milliseconds.back(), cost.GpuMilliseconds);
	return engine::DrawDevice::Current()->SaveScreenshot(inFile);
}

// Saves the same moment again, with the camera turned sideways by so many degrees. What differs by more than that shift
// flickers while players look around.
bool SaveTurned(const std::string& inFile, double inDegrees)
{
	const engine::Camera* camera = engine::Camera::Main();
	if (camera == nullptr)
	{
		return false;
	}
	const engine::Vector3 straight = camera->Holder().Euler();
	camera->Holder().SetEuler(straight + engine::Vector3(0.0f, static_cast<float>(inDegrees), 0.0f));
	engine::Frame::Run(0.0);
	camera->Holder().SetEuler(straight);
	return engine::DrawDevice::Current()->SaveScreenshot(inFile);
}

// Saves a screenshot for each child of the scene's object "Views". Such a child holds a camera and what only its
// screenshot shows. They are enabled one at a time.
bool SaveViews(const std::string& inFolder, double inTurn)
{
	// Slow shadows need more time to be complete.
	const bool isSlow = engine::RenderQuality::Current().Shadows == engine::RenderQuality::ShadowQuality::Slow;
	const double seconds = isSlow ? 0.5 : 0.1;
	std::filesystem::create_directories(inFolder);
	const engine::SceneObject* views = engine::FindObject("Views");
	bool isFine = views != nullptr;
	for (engine::SceneObject* view : isFine ? views->Children() : std::vector<engine::SceneObject*>())
	{
		if (engine::Application::IsQuitting())
		{
			return false;
		}
		view->SetActive(true);
		std::printf("%s: ", view->Name().c_str());
		const auto* time = view->GetComponent<ScreenshotDelay>();
		const std::string file = inFolder + "/" + view->Name();
		isFine =
		    SaveScenePicture(file + ".png", time != nullptr ? std::max<double>(time->Seconds(), seconds) : seconds) &&
		    (inTurn == 0.0 || SaveTurned(file + "-turned.png", inTurn)) && isFine;
		view->SetActive(false);
	}
	return isFine;
}

// Returns the localized text, or the key itself if it has none, as for the name of a player.
std::string TextOf(const std::string& inKey, const std::string& inFirst, const std::string& inSecond = "")
{
	const std::string text = inKey.empty() ? inKey : NewMenus::Utils::GetText(inKey, inFirst, inSecond, "");
	return text.empty() ? inKey : text;
}

// Shows what no click reaches, by the names in tools/menus.txt: the loading of a map, elements, screens and events of
// the main menu, advisors, other dialogs, and notices with the keys of title, message and buttons. A button that
// doesn't close the notice has its name before the key: "Accept - Button=Dialog_OK". The step "phone" shows touch
// controls from then on.
bool ShowByName(const std::string& inStep)
{
	const std::size_t colon = inStep.find(':');
	const std::string kind = inStep.substr(0, colon);
	const std::string name = colon == std::string::npos ? "" : inStep.substr(colon + 1);
	if (kind == "show")
	{
		engine::UiManager::Show(name);
	}
	else if (kind == "screen" && MainMenuManager::Instance() != nullptr)
	{
		MainMenuManager::Instance()->StarScreen(name);
	}
	else if (kind == "loading" && LoadingScreen::Instance() != nullptr)
	{
		LoadingScreen::Instance()->SceneLoadLocalBegin(name);
	}
	else if (kind == "phone")
	{
		engine::Device::Facts().Platform = engine::Platform::Android;
	}
	else if (kind == "event")
	{
		engine::UiManager::SendGameEvent(name);
	}
	else if (kind == "advisor")
	{
		UiDialogManager::ShowPopup("AdvisorDialog", NewMenus::Utils::GetText(name + "_Title"),
		                           NewMenus::Utils::GetText(name + "_Message1"), {}, {});
	}
	else if (kind == "dialog")
	{
		UiDialogManager::ShowPopup(name, "", "", {}, {});
	}
	else if (kind == "notice")
	{
		std::vector<std::string> parts;
		std::istringstream text(name);
		for (std::string part; std::getline(text, part, '|');)
		{
			parts.push_back(part);
		}
		parts.resize(std::max<std::size_t>(parts.size(), 3));
		engine::NoticeRequest notice;
		notice.Template = parts[0];
		notice.Title = TextOf(parts[1], "Wanderer-2041");
		notice.Message = TextOf(parts[2], "Wanderer-2041", "Anna");
		for (std::size_t i = 3; i < parts.size(); ++i)
		{
			const std::size_t equals = parts[i].find('=');
			const bool isNamed = equals != std::string::npos;
			notice.Buttons.push_back({.Name = isNamed ? parts[i].substr(0, equals) : "Close - Button",
			                          .Label = NewMenus::Utils::GetText(parts[i].substr(isNamed ? equals + 1 : 0))});
		}
		notice.Icon =
		    engine::Resources::Load<engine::Sprite>("Gui/Loadout/Character/Penrose"); // for templates with an icon
		engine::UiManager::ShowNotice(notice);
	}
	else
	{
		return false;
	}
	return true;
}

// Clicks on an element. Waits first, because its scene may still be loading and elements fade in before they accept
// clicks.
bool Press(const std::string& inPath, const ScriptedInput& inScript, const UiDriver& inDriver)
{
	constexpr double FRAME = 1.0 / 30.0;
	constexpr int FRAMES_TO_COME = 60;
	constexpr int FRAMES_TO_SHOW = 15;
	engine::Vector2 place;
	for (int i = 0; i < FRAMES_TO_COME && !UiDriver::FindPosition(inPath, place); ++i)
	{
		engine::Frame::Run(FRAME);
	}
	for (int i = 0; i < FRAMES_TO_SHOW; ++i)
	{
		engine::Frame::Run(FRAME);
	}
	if (!inDriver.Click(inPath))
	{
		engine::Log::Error("There is nothing to press at '{}'", inPath);
		return false;
	}
	while (!inScript.IsFinished())
	{
		engine::Frame::Run(FRAME);
	}
	return true;
}

// Runs these comma-separated steps: names for ShowByName, or paths of elements to click.
bool PressAll(const std::string& inPaths)
{
	if (inPaths.empty())
	{
		return true;
	}
	static ScriptedInput script;
	const UiDriver driver(script);
	engine::InputSource* const window = engine::Input::SetSource(&script);
	std::istringstream paths(inPaths);
	bool isFine = true;
	for (std::string path; isFine && std::getline(paths, path, ',');)
	{
		isFine = ShowByName(path) || Press(path, script, driver);
	}
	// Screenshots are taken with the scripted cursor. In a window, the user takes over.
	if (!engine::Window::IsOffscreen())
	{
		engine::Input::SetSource(window);
	}
	return isFine;
}

// Moves the player to a position: x, y, z, and optionally yaw and pitch in degrees, from north and upward.
bool StandAt(const std::string& inPlace)
{
	engine::Vector3 feet;
	float turn = 0.0f;
	float lift = 0.0f;
	std::istringstream numbers(inPlace);
	auto* player = engine::FindComponent<PlayerController>();
	if (player == nullptr || !(numbers >> feet.X >> feet.Y >> feet.Z))
	{
		std::fprintf(stderr, "--stand takes a position in a map as \"X Y Z [YAW [PITCH]]\", not \"%s\"\n",
		             inPlace.c_str());
		return false;
	}
	numbers >> turn >> lift;
	player->Holder().SetPosition(feet);
	player->SetAngle(turn, lift);
	return true;
}

} // namespace

int ShowScene(const Options& inOptions)
{
	inOptions.RejectUnknownOptions({"scene", "screenshot", "at", "width", "height", "low", "show", "views", "press",
	                                "language", "account", "quality", "stand", "turned"});
	engine::Log::SetProcessName("scene");
	// Keeps the user's own account and language unchanged.
	const bool isSample = inOptions.Has("language") || inOptions.Has("account");
	std::optional<engine::TemporaryFolder> folder;
	if (isSample)
	{
		engine::Storage::SetFolder(folder.emplace("heist-scene").Path());
	}
	Settings::SettingsManager::Init();
	if (isSample)
	{
		TextLocalization::TextBase::SetCurrentLanguage(inOptions.Text("language", "English"));
	}
	engine::WindowOptions window = inOptions.Window();
	window.IsOffscreen = inOptions.Has("screenshot") || inOptions.Has("views");
	if (!engine::Window::Open(window))
	{
		return 1;
	}
	// Screenshots use the best quality, because frame times don't matter. Scenes with a quality manager follow the
	// settings.
	using Settings::BasicVideoQuality;
	const std::optional<BasicVideoQuality> named = inOptions.Quality();
	const bool isLow = inOptions.Has("low") || named == BasicVideoQuality::Low;
	if (isLow || named || engine::Window::IsOffscreen())
	{
		using Settings::VideoSettings;
		engine::RenderQuality::Current() = isLow ? engine::RenderQuality::Low() : engine::RenderQuality();
		VideoSettings::m_Graphics.SetValue(isLow ? BasicVideoQuality::Low : named.value_or(BasicVideoQuality::Ultra));
		VideoSettings::UpdateGraphicsSettings();
	}
	if (inOptions.Has("account") && !SampleAccount::Load(inOptions.Text("account")))
	{
		return 1;
	}
	if (inOptions.Has("account"))
	{
		SampleAccount::LetSearchesWait();
	}
	engine::Scenes::Load(inOptions.Text("scene"));
	// Screens show nothing by themselves, and some hide their elements in the first frames.
	constexpr int FRAMES_TO_START = 5;
	for (int i = 0; i < FRAMES_TO_START; ++i)
	{
		engine::Frame::Run(0.0);
	}
	const engine::SceneObject* views = engine::FindObject("Views");
	std::istringstream names(inOptions.Text("show"));
	for (std::string name; std::getline(names, name, ',');)
	{
		if (engine::SceneObject* view = views != nullptr ? views->Find(name) : nullptr)
		{
			// The first view is active already. Its camera would get the sun's shadow map.
			views->Children().front()->SetActive(false);
			view->SetActive(true);
		}
		else
		{
			engine::UiManager::Show(name);
		}
	}
	if (engine::Camera::Main() == nullptr && views != nullptr && !views->Children().empty() && !inOptions.Has("views"))
	{
		views->Children().front()->SetActive(true); // otherwise there is no camera
	}
	const bool hasPressed = PressAll(inOptions.Text("press"));
	bool isFine = !inOptions.Has("stand") || StandAt(inOptions.Text("stand"));
	if (inOptions.Has("views"))
	{
		isFine = isFine && SaveViews(inOptions.Text("views"), inOptions.Number("turned", 0.0, -180.0, 180.0));
	}
	else if (engine::Window::IsOffscreen())
	{
		isFine = isFine && SaveScenePicture(inOptions.Text("screenshot", "scene.png"), inOptions.Number("at", 1.0));
	}
	else if (isFine)
	{
		engine::Frame::RunUntilQuit(60.0, 1.0);
	}
	engine::Scenes::Clear();
	engine::Window::Close();
	return isFine && hasPressed ? engine::Application::Status() : 1;
}
