/*
 * Saves pictures of the running game to a folder, in four tasks. Two of them follow a table of
 * moments: in each frame, a Watch finds a moment that has lasted long enough and has not been
 * captured yet, and the task renders and saves it. The time lapse goes by a fixed interval, and
 * the flash task by changes of the picture itself. All but the flash task keep rendering off
 * between pictures and switch it on shortly before saving. A failed save ends the loops of these
 * three.
 */
#include "apps/dev/MatchScreenshots.h"

#include "apps/scripted/FlashCounter.h"
#include "apps/scripted/ScriptedClient.h"
#include "engine/core/Application.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/Screen.h"
#include "engine/ui/UiManager.h"
#include "game/ai/framework/BaseBrain_Component.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/Physics.h"
#include "game/defs/match/GameMode.h"
#include "game/hud/status/ElementNamesHUD.h"
#include "game/hud/status/FlashManagerHUD.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/presentation/cameras/CameraProfileManager.h"

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <vector>

using GameDefs::GameMode;
using State = GameModeBase::GameModeState;

namespace
{

// Either Element or IsIt must be set. If both are, Element decides and IsIt is not called.
struct Moment
{
	const char* Name;
	float Seconds;                 // how long it must last before the screenshot
	const char* Element = nullptr; // UI element or scene
	bool (*IsIt)(const GameModeBase& inMode) = nullptr;
};
using Moments = std::vector<Moment>;

// In the order of a match. Add new parts of the HUD here.
const Moments MATCH = {
    {"lobby", 2.0f, "WaitingForPlayers"},
    {"selection", 1.6f, ElementNamesHUD::SelectCharacter},
    {"team", 3.0f, ElementNamesHUD::SelectCharacter2},
    {"countdown", 0.3f, nullptr,
     [](const GameModeBase& inMode) {
	     return inMode.GameState() == State::WaitingForRound && inMode.SecondsLeft() < 4;
     }},
    {"objective", 1.0f, ElementNamesHUD::HUDObjective},
    {"round", 14.0f, nullptr, [](const GameModeBase& inMode) { return inMode.GameState() == State::RoundOne; }},
    {"hint", 0.2f, nullptr,
     [](const GameModeBase&) {
	     const engine::SceneObject* hint = engine::FindObject("/HUD/Markers/Objectives/Hint");
	     const bool isShown = hint != nullptr && hint->Find("Root")->IsActive();
	     return isShown && hint->LocalPosition().Length() < 450.0f; // near the centre: the player looks at it
     }},
    {"use", 1.0f, nullptr,
     [](const GameModeBase&) { return GameManager::Instance()->TargetObject().State() == TargetState::Started; }},
    {"kill", 0.6f, ElementNamesHUD::Notification},
    {"dead", 0.6f, ElementNamesHUD::Respawn},
    {"hurt", 0.2f, "LowHealth"},
    {"flash", 0.0f, nullptr, [](const GameModeBase&) { return FlashManagerHUD::IsBlinding(); }},
    {"jammed", 1.0f, ElementNamesHUD::Jammer},
    {"ammunition", 1.0f, ElementNamesHUD::ExtraAmmo},
    {"hurry", 1.0f, "HUDHurryUp"},
    {"last-seconds", 1.0f, nullptr,
     [](const GameModeBase& inMode) { return inMode.IsRound() && inMode.SecondsLeft() < 14; }},
    {"extra-time", 2.0f, nullptr, [](const GameModeBase& inMode) { return inMode.IsRound() && inMode.IsExtraTime(); }},
    {"pose", 2.0f, nullptr, [](const GameModeBase& inMode) { return inMode.GameState() == State::Stats; }},
    {"first-round", 2.5f, ElementNamesHUD::FirstRoundEnd},
    {"other-side", 12.0f, nullptr, [](const GameModeBase& inMode) { return inMode.GameState() == State::RoundTwo; }},
    {"second-round", 2.5f, ElementNamesHUD::SecondRoundEnd},
    {"result", 2.0f, ElementNamesHUD::FinalResult},
    {"best-players", 2.5f, ElementNamesHUD::MostValuablePlayer},
    {"end", 4.0f, ElementNamesHUD::EndScreen},
};

// What a new player sees before, between and in matches.
const Moments ROAD = {
    {"terms", 0.5f, "LoginMenu"},
    {"name", 0.5f, "SetNameScreen"},
    {"welcome", 0.5f, "WelcomeScreen"},
    {"lesson", 1.0f, ElementNamesHUD::TutorialPopUp},
    {"reward", 1.5f, "SafeReward"},
    {"menu", 1.0f, "MainMenu"},
    {"item", 0.5f, "ItemInfo"},
    {"build", 1.3f, "LoadoutBuildConfig"},
    {"party", 1.5f, "PreLobbyCasual"},
    {"team", 3.0f, ElementNamesHUD::SelectCharacter2},
    {"round", 14.0f, nullptr,
     [](const GameModeBase& inMode) {
	     // A respawn screen makes this false and so restarts the 14 seconds. The picture needs
	     // that long a stretch without one.
	     return !GameMode::IsTutorial() && inMode.GameState() == State::RoundOne &&
	            !engine::UiManager::IsVisible(ElementNamesHUD::Respawn);
     }},
    {"kill", 0.6f, nullptr,
     [](const GameModeBase&) {
	     // Unlike the entry in MATCH, this one ignores notifications that appear together with the
	     // respawn screen, which has its own entry, "dead".
	     return !GameMode::IsTutorial() && engine::UiManager::IsVisible(ElementNamesHUD::Notification) &&
	            !engine::UiManager::IsVisible(ElementNamesHUD::Respawn);
     }},
    {"dead", 0.6f, ElementNamesHUD::Respawn},
    {"best-players", 2.5f, ElementNamesHUD::MostValuablePlayer},
    {"end", 4.0f, ElementNamesHUD::EndScreen},
};

bool IsNow(const Moment& inMoment)
{
	if (inMoment.Element != nullptr)
	{
		// This needs no game mode, so menus and the lobby can be recognised before a match exists.
		return engine::UiManager::IsVisible(inMoment.Element) || engine::Scenes::IsLoaded(inMoment.Element);
	}
	const GameModeBase* mode = GameManager::CurrentGameMode();
	return mode != nullptr && inMoment.IsIt(*mode);
}

// Tracks which moments have been captured and which one is due.
class Watch
{
public:
	// The Watch keeps a reference to the table, which must outlive it. The table must not be
	// empty, since HasLast reads its last entry.
	explicit Watch(const Moments& inMoments)
	    : m_Moments(inMoments), m_Begin(inMoments.size(), -1.0), m_IsDone(inMoments.size(), false)
	{
	}

	// Returns the number of moments if no moment is due.
	std::size_t FindDue()
	{
		const double now = engine::Time::Now();
		for (std::size_t i = 0; i < m_Moments.size(); ++i)
		{
			// Sets the start when a moment appears, keeps it while the moment lasts and clears it
			// when it ends. A moment of 2 seconds that appears at 10.0 is due from 12.0 on. If it
			// vanishes at 11.5 and returns at 11.8, it is due from 13.8 on.
			m_Begin[i] = !IsNow(m_Moments[i]) ? -1.0 : m_Begin[i] < 0.0 ? now : m_Begin[i];
			if (!m_IsDone[i] && m_Begin[i] >= 0.0 && now - m_Begin[i] >= static_cast<double>(m_Moments[i].Seconds))
			{
				// Marked before the caller has saved anything, so a moment is returned at most
				// once. The return also leaves the later moments unexamined until the next call,
				// which is why a caller that wants all due moments has to ask repeatedly.
				m_IsDone[i] = true;
				return i;
			}
		}
		return m_Moments.size();
	}
	// Only the last entry counts, because earlier moments may never occur. A new moment must
	// therefore not be added behind the one that ends the match.
	bool HasLast() const { return m_IsDone.back(); }
	void LeaveOut(std::string_view inName)
	{
		for (std::size_t i = 0; i < m_Moments.size(); ++i)
		{
			m_IsDone[i] = m_IsDone[i] || m_Moments[i].Name == inName;
		}
	}

private:
	const Moments& m_Moments;
	std::vector<double> m_Begin; // -1: not now
	std::vector<bool> m_IsDone;
};

// Renders a few frames. Rendering is off otherwise, because in lockstep all processes wait for it.
engine::Task Draw()
{
	// A room becomes visible when its door is rendered, and the room behind it a frame later.
	constexpr int FRAMES_TO_SETTLE = 4;
	// Rendering stays on after the task, so that the caller can save the picture. The caller
	// switches it off again.
	engine::Frame::SetRenderingEnabled(true);
	for (int i = 0; i < FRAMES_TO_SETTLE; ++i)
	{
		co_await engine::NextFrame();
	}
	co_await engine::EndOfFrame();
}

bool Save(const std::string& inFolder, std::size_t inNumber, const char* inName)
{
	char name[64];
	// Number 7 and "build" give "/07-build.png". CapturePlaythrough reads the moment's name back
	// from behind the first hyphen, so both must change together.
	std::snprintf(name, sizeof(name), "/%02zu-%s.png", inNumber, inName);
	return engine::DrawDevice::Current()->SaveScreenshot(inFolder + name);
}

// Lists the characters that no level geometry hides, by the position of their chest. If the screenshot doesn't show one
// of them, the HUD covers it.
void NotePeople(const char* inPicture, std::ostream& outList)
{
	constexpr engine::Vector3 CHEST{0.0f, 1.3f, 0.0f};
	const engine::Camera* eyes = CameraProfileManagerBase::PlayerCamera();
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	// Returns before anything is written, so such a picture has no line in the list at all.
	if (eyes == nullptr || player == nullptr || player->HumanState() == nullptr)
	{
		return;
	}
	outList << inPicture;
	if (player->HumanState()->IsDeath())
	{
		outList << " dead";
	}
	for (const BaseBrain_Component* brain : engine::FindComponents<BaseBrain_Component>())
	{
		const auto* status = brain->GetComponentInParents<HumanStatus>();
		if (status == nullptr || status == player->HumanState() || status->IsDeath())
		{
			continue;
		}
		const engine::Vector3 eye = eyes->Holder().Position();
		const engine::Vector3 way = status->Holder().Position() + CHEST - eye;
		const engine::Vector3 point = eyes->WorldToViewport(eye + way);
		// Z has to be checked as well, because a point behind the camera can also be projected
		// into the unit square.
		const bool isInPicture = point.Z > 0.0f && engine::Rect{0.0f, 0.0f, 1.0f, 1.0f}.Contains({point.X, point.Y});
		// The ray ends at the chest, so a wall behind the character does not hide it. Only static
		// objects are tested: characters do not hide each other.
		if (isInPicture && !engine::PhysicsWorld::Raycast({eye, way}, way.Length(), Physics::StaticObjects))
		{
			const bool isMate = brain->GetBrain()->Side == player->MultiplayerSide();
			char text[160];
			// The height is turned round to count from the upper edge: a point at X 0.5, Y 0.6 is
			// written as "at 50 % 40 %".
			std::snprintf(text, sizeof(text), "; %s %s, %.0f m, at %.0f %% %.0f %%", isMate ? "mate" : "enemy",
			              status->Holder().Name().c_str(), point.Z, 100.0f * point.X, 100.0f * (1.0f - point.Y));
			outList << text;
		}
	}
	// The flush keeps the list complete up to the latest picture, even if the process is killed.
	outList << std::endl;
}

} // namespace

engine::Task CaptureScreenshots(ScriptedClient&, std::string inFolder)
{
	std::filesystem::create_directories(inFolder);
	Watch watch(MATCH);
	bool isFine = true;
	// The player may also be disconnected before the end.
	bool wasThere = false;
	// A missing game mode ends the capture only after there has been one. Otherwise the wait
	// before the match would end it at once.
	const auto isOver = [&wasThere, &watch] {
		const bool isThere = GameManager::CurrentGameMode() != nullptr;
		wasThere = wasThere || isThere;
		return watch.HasLast() || (wasThere && !isThere);
	};
	while (isFine && !isOver())
	{
		engine::Frame::SetRenderingEnabled(false);
		co_await engine::NextFrame();
		std::size_t due = watch.FindDue();
		if (due == MATCH.size())
		{
			continue;
		}
		co_await Draw();
		// Moments that are due together share one rendered picture and are saved under different
		// names. The number is the place in the table, so "countdown" is 04 even if "team" before
		// it was missed.
		for (; due < MATCH.size() && isFine; due = watch.FindDue())
		{
			isFine = Save(inFolder, due + 1, MATCH[due].Name);
		}
	}
	// A lost connection still gives 0. Only a failed save gives 1.
	engine::Application::Quit(isFine ? 0 : 1);
}

engine::Task CapturePlaythrough(ScriptedClient&, std::string inFolder)
{
	std::filesystem::create_directories(inFolder);
	Watch watch(ROAD);
	std::size_t number = 1;
	for (const auto& entry : std::filesystem::directory_iterator(inFolder))
	{
		// Captured by an earlier process, as in "07-build".
		const std::string name = entry.path().stem();
		// In "12-best-players" the first hyphen is at 2, so "best-players" remains. Without a
		// hyphen, npos + 1 wraps round to 0 and the whole name is compared.
		watch.LeaveOut(std::string_view(name).substr(name.find('-') + 1));
		++number;
	}
	// Numbering continues behind the existing files: with six of them, the next is 07. Once all
	// moments are done, the wait below no longer ends, and the task does not quit the application
	// itself.
	for (bool isFine = true; isFine; ++number)
	{
		engine::Frame::SetRenderingEnabled(false);
		std::size_t due = ROAD.size();
		// The condition stores the index it finds. The successful call has already marked the
		// moment as done, so asking again afterwards would not return it.
		engine::Until isDue([&due, &watch] { return (due = watch.FindDue()) < ROAD.size(); });
		co_await isDue;
		engine::Frame::SetRenderingEnabled(true);
		co_await engine::EndOfFrame();
		isFine = Save(inFolder, number, ROAD[due].Name);
	}
}

engine::Task CaptureTimeLapse(ScriptedClient&, std::string inFolder)
{
	constexpr double SECONDS_BETWEEN = 0.4;
	std::filesystem::create_directories(inFolder);
	// Opened after the folder has been created, because a file stream does not create folders.
	std::ofstream people(inFolder + "/people.txt");
	bool isFine = true;
	for (int number = 1; isFine; ++number)
	{
		engine::Frame::SetRenderingEnabled(false);
		co_await engine::Seconds(SECONDS_BETWEEN);
		co_await Draw();
		const GameModeBase* mode = GameManager::CurrentGameMode();
		const std::string moment = mode != nullptr ? std::string(engine::EnumName(mode->GameState())) : "menu";
		char name[64];
		std::snprintf(name, sizeof(name), "/%05d-%s.png", number, moment.c_str());
		// Skips the slash, so that the line starts with the file name, such as "00012-menu.png".
		NotePeople(name + 1, people);
		isFine = engine::DrawDevice::Current()->SaveScreenshot(inFolder + name);
	}
	// The loop ends only when a save fails, hence the exit code 1.
	engine::Application::Quit(1);
}

engine::Task CaptureFlashes(ScriptedClient&, std::string inFolder)
{
	std::filesystem::create_directories(inFolder);
	FlashCounter counter;
	while (true)
	{
		co_await engine::EndOfFrame();
		engine::DrawDevice& device = *engine::DrawDevice::Current();
		const double now = engine::Time::UnscaledNow();
		const bool hasTurned = counter.Add(device.ReadFramebuffer(), engine::Screen::Width(), now);
		if (hasTurned && counter.Count() > FlashCounter::MAX_PER_SECOND)
		{
			// Padded to seven characters including the point, so that names sort by time: 83.5
			// becomes "0083.50.png".
			const std::string file = fmt::format("{}/{:07.2f}.png", inFolder, now);
			engine::Log::Warning("The picture flashes {} times a second: {}", counter.Count(), file);
			device.SaveScreenshot(file);
		}
	}
}
