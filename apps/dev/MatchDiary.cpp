/*
 * Logs what has changed in the game since the last frame, so that a steady state adds no lines.
 * After a start, an endless task polls the view, the screens, the labels and the rest in a fixed
 * order at the end of each frame. Facts with a single value go through NoteChange, which remembers
 * the last text of each kind, while screens, voice lines and buttons are compared with the sets
 * kept from the frame before. Sounds are not polled: they come in through a callback and are
 * logged without a comparison. Both ways end in Note, which puts the game state and the clock in
 * front.
 */
#include "apps/dev/MatchDiary.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioOutput.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundEvent.h"
#include "engine/core/ComponentType.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/input/Input.h"
#include "engine/physics/CharacterController.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiManager.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/characters/voice/SpeechSoundSource.h"
#include "game/fx/audio/MusicManager.h"
#include "game/match/heist/Drill.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/presentation/cameras/CameraProfileManager.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

namespace
{

const engine::Registration<MatchDiary> MATCH_DIARY_REGISTRATION("MatchDiary");

// HUD label to log, with its path below /HUD.
struct ReadLabel
{
	// Becomes part of the kind passed to NoteChange, so it must be unique: two entries with one
	// name would overwrite each other's last text and log a change in every frame.
	const char* Name;
	const char* Path;
};
constexpr ReadLabel LABELS[] = {
    {"clock", "Round/HUD/Clock/Time"},
    {"own-score", "Round/HUD/Scores/Own"},
    {"rival-score", "Round/HUD/Scores/Rival"},
    {"extra-time", "Round/HUD/ExtraTime/Time"},
    {"side", "Round/HUDObjective/Side"},
    {"task", "Round/HUDObjective/Left"},
    {"countdown", "Round/Countdown/Digits"},
    {"killer", "Round/Respawn/Killer"},
    {"death", "Round/Respawn/Action"},
    {"deadly-weapon", "Round/Respawn/WeaponName"},
    {"notification-left", "KillFeed/Notification/Killer"},
    {"notification-right", "KillFeed/Notification/Victim"},
    {"round-banner", "Results/Screens/RoundEndPose/Text"},
    {"match-banner", "Results/Screens/FinalResult/Text"},
    {"last-banner", "Results/Screens/EndScreen/Result/Text"},
};

// Higher than any map. Characters wait up there until the server has placed them.
constexpr float ABOVE_THE_MAP = 200.0f;

void Note(const std::string& inText)
{
	// Without a game mode, "Lobby 0" fills the places of state and seconds, so the text begins
	// after the same number of fields in each line.
	const GameModeBase* mode = GameManager::CurrentGameMode();
	const std::string moment =
	    mode != nullptr ? std::string(engine::EnumName(mode->GameState())) + " " + std::to_string(mode->SecondsLeft())
	                    : "Lobby 0";
	engine::Log::Information("Diary " + moment + " " + inText);
}

std::string PresentMusic()
{
	using Type = MusicManager::MusicType;
	// The battle types are asked for by name first. "Ambient" therefore means that music plays but
	// is neither of these two.
	for (const Type type : {Type::BattleLow, Type::BattleHigh})
	{
		if (MusicManager::IsPlayingBattleMusic(type))
		{
			return std::string(engine::EnumName(type));
		}
	}
	return MusicManager::IsMusicPlaying() ? "Ambient" : "None";
}

} // namespace

void MatchDiary::HandleStarted()
{
	engine::AudioOutput::OnPlayback.Add(this, &MatchDiary::NoteSound);
	StartTask(Write());
}

engine::Task MatchDiary::Write()
{
	while (true)
	{
		// Waiting for both the end of this frame and then the next frame keeps the loop to one
		// pass per frame.
		co_await engine::EndOfFrame();
		NoteView();
		NoteScreens();
		NoteLabels();
		NoteDrills(); // before the voice lines about them
		NoteVoices();
		NoteMusic();
		NoteMovement();
		NoteButtons();
		co_await engine::NextFrame();
	}
}

void MatchDiary::NoteChange(const std::string& inKind, const std::string& inText)
{
	// A new kind starts with an empty text, so a label that is hidden from the beginning logs
	// nothing. If it shows "5" and is then hidden, the change back to empty is logged as a line
	// that ends after the colon.
	if (std::string& last = m_Last[inKind]; last != inText)
	{
		last = inText;
		Note(inKind + " " + inText);
	}
}

void MatchDiary::NoteScreens()
{
	const std::vector<std::string> names = engine::UiManager::VisibleNames();
	std::set<std::string> present(names.begin(), names.end());
	// New screens come before vanished ones: a switch from A to B logs "shows B", then "hides A".
	for (const std::string& name : present)
	{
		if (!m_Screens.contains(name))
		{
			Note("shows " + name);
		}
	}
	for (const std::string& name : m_Screens)
	{
		if (!present.contains(name))
		{
			Note("hides " + name);
		}
	}
	m_Screens = std::move(present);
}

void MatchDiary::NoteLabels()
{
	const engine::SceneObject* hud = engine::FindObject("/HUD");
	for (const ReadLabel& entry : LABELS)
	{
		// A missing HUD, a missing or inactive object and an object without a label all end up as
		// an empty text, so hiding a label counts as a change.
		const engine::SceneObject* object = hud != nullptr ? hud->Find(entry.Path) : nullptr;
		const auto* label = object != nullptr && object->IsActive() ? object->GetComponent<engine::Label>() : nullptr;
		NoteChange(std::string("reads ") + entry.Name + ":", label != nullptr ? label->Text() : "");
	}
}

// Logs the voice lines of the player's character and of the first-person mixer group. A line cut off by the next one
// gets no "has said".
void MatchDiary::NoteVoices()
{
	std::map<SpeechSoundSource*, std::string> present;
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	for (SpeechSoundSource* source : engine::FindComponents<SpeechSoundSource>())
	{
		// Without a player, only the mixer group can make a source count as the player's own.
		const bool isOwn = source->AudioGroup() == AudioMixerController::AudioGroup::SpeechFPV ||
		                   (player != nullptr && &source->Holder() == &player->Holder());
		if (isOwn && source->IsPlaying())
		{
			present.emplace(source, source->SpeechId());
		}
	}
	for (const auto& [source, line] : present)
	{
		const auto before = m_Voices.find(source);
		// The text is compared as well as the source, because one source can go from line to line
		// without a silent frame between them. The same line started again without such a gap
		// looks unchanged and is not logged twice.
		if (before == m_Voices.end() || before->second != line)
		{
			Note("says " + line);
		}
	}
	// The old keys are only looked up, not dereferenced, since a source may have been destroyed
	// after the last frame.
	for (const auto& [source, line] : m_Voices)
	{
		if (!present.contains(source))
		{
			Note("has said " + line);
		}
	}
	m_Voices = std::move(present);
}

void MatchDiary::NoteMusic()
{
	NoteChange("plays", PresentMusic());
}

void MatchDiary::NoteDrills()
{
	const GameModeBase* mode = GameManager::CurrentGameMode();
	for (const engine::Ref<Drill>& drill : mode != nullptr ? mode->ChosenDrills() : std::vector<engine::Ref<Drill>>())
	{
		// Index and difficulty belong to the kind, so each drill is compared with its own last
		// state and not with that of the drill before it in the loop.
		NoteChange("drill " + std::to_string(drill->Index()) + std::string(engine::EnumName(drill->Difficulty())) + ":",
		           std::string(engine::EnumName(drill->State())));
	}
}

// Logs the player's own sounds and those of doors. Footsteps and bullet impacts would be too many.
void MatchDiary::NoteSound(const engine::SoundEvent& inEvent)
{
	const std::string& file = inEvent.Clip.File();
	const auto isOf = [&file](const char* inFolder) { return file.find(inFolder) != std::string::npos; };
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	const bool isOwn = inEvent.Distance < 0.0f || (player != nullptr && inEvent.Source != nullptr &&
	                                               inEvent.Source->Holder().IsInSubtreeOf(player->Holder()));
	// The player's own sounds pass unless they are steps or impacts. Door sounds pass whoever
	// causes them and at whatever distance.
	if (!(isOwn && !isOf("/Steps/") && !isOf("/Impacts/")) && !isOf("/Level/door_"))
	{
		return;
	}
	const std::string cause(engine::EnumName(inEvent.Cause));
	char text[160];
	if (inEvent.IsBeginning())
	{
		std::snprintf(text, sizeof(text), "hears %s, %s, at pitch %.2f", inEvent.Clip.Name().c_str(), cause.c_str(),
		              inEvent.Pitch);
		Note(text);
	}
	else if (inEvent.IsCutOff())
	{
		// A missing player or health state counts as dead, so that a sound cut off by the loss of
		// the character is marked like one cut off by death.
		const bool isDead = player == nullptr || player->HumanState() == nullptr || player->HumanState()->IsDeath();
		std::snprintf(text, sizeof(text), "loses %s after %.2f s, %.2f s too early, %s%s", inEvent.Clip.Name().c_str(),
		              inEvent.Seconds, inEvent.Left, cause.c_str(), isDead ? ", dead" : "");
		Note(text);
	}
	else
	{
		Note("heard " + inEvent.Clip.Name());
	}
}

void MatchDiary::NoteView()
{
	const engine::Camera* camera = CameraProfileManagerBase::ActiveCamera();
	if (camera == nullptr)
	{
		NoteChange("looks", "without a camera");
		return;
	}
	// Any camera that is neither the player's nor that of the cut scene counts as a spectator's.
	const char* kind = camera == CameraProfileManagerBase::PlayerCamera()     ? "in first person"
	                   : camera == CameraProfileManagerBase::CutSceneCamera() ? "at the cut scene"
	                                                                          : "as a spectator";
	const bool isAbove = camera->Holder().Position().Y > ABOVE_THE_MAP;
	NoteChange("looks", isAbove ? std::string(kind) + " from above the map" : kind);
}

// Logs whether the player walks, and whether the mouse turns the view or moves the pointer.
void MatchDiary::NoteMovement()
{
	constexpr float MIN_SPEED = 0.5f; // metres per second
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	const auto* body = player != nullptr ? player->PlayerController() : nullptr;
	const engine::Vector3 velocity = body != nullptr ? body->Velocity() : engine::Vector3();
	// Only horizontal speed counts, so a fall or a jump on the spot is "standing". With X and Z
	// both 0.4 the speed is 0.57, which is "walking" although neither part exceeds the limit
	// alone.
	NoteChange("is", std::hypot(velocity.X, velocity.Z) > MIN_SPEED ? "walking" : "standing");
	NoteChange("mouse", engine::Input::IsCursorLocked() ? "captured" : "free");
}

// Logs where the mouse can click: "Diary Lobby 0 can press Accept 298 450 on, Guest 298 578". The numbers are pixels
// from the upper left corner. While elements slide into place, nothing is logged.
void MatchDiary::NoteButtons()
{
	// The set sorts the buttons by their text, so a different order of the elements is not taken
	// for a change.
	std::set<std::string> buttons;
	for (const engine::Selectable* element : engine::Selectable::AllRunning())
	{
		if (element->CanInteract() && element->IsClickable() && !engine::UiManager::AreClicksDisabled())
		{
			const engine::Vector2 place = element->ScreenArea().Center();
			const auto* toggle = dynamic_cast<const engine::Toggle*>(element);
			// Y is measured from the lower edge and is turned round here: at a height of 720, a
			// centre at 270 is logged as 450.
			buttons.insert(fmt::format("{} {:.0f} {:.0f}{}", element->Holder().Name(), place.X,
			                           static_cast<float>(engine::Screen::Height()) - place.Y,
			                           toggle != nullptr && toggle->IsOn() ? " on" : ""));
		}
	}
	// Two frames in a row must give the same set. A sliding element has new coordinates in each
	// frame and so fails this test until it rests. From then on the test succeeds in every frame,
	// and NoteChange drops the repetitions.
	if (buttons == m_Buttons)
	{
		std::string text;
		for (const std::string& button : buttons)
		{
			text += (text.empty() ? "" : ", ") + button;
		}
		NoteChange("can press", text);
	}
	m_Buttons = std::move(buttons);
}
