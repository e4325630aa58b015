/*
 * Leads the player through the tutorial, one message at a time. A network event or the previous
 * message calls ShowPopUp, which blocks the controls; a click starts HandleClick, which pauses
 * briefly and then either shows the next message of a fixed chain or closes the pop-up and lets
 * the match go on. m_IsClicked marks that pause, and a message arriving during it is kept in
 * m_Waiting. The loader creates the pop-up in the tutorial only, gives it the objects to hide, and
 * keeps a marker on an opponent who is out of view.
 */
#include "game/hud/markers/TutorialPopUpHUD.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Template.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiManager.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/ai/nodes/HumanNodes.h"
#include "game/characters/records/BaseMemory.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/match/ColorDefs.h"
#include "game/defs/match/GameMode.h"
#include "game/hud/markers/TrackedObjectiveHUD.h"
#include "game/hud/round/PlayAnimsHUD.h"
#include "game/hud/status/ElementNamesHUD.h"
#include "game/hud/status/HUDTexts.h"
#include "game/hud/status/KeyHintHUD.h"
#include "game/input/actions/InputManager.h"
#include "game/match/modes/GameManager.h"
#include "game/match/tutorial/GameModeTutorial.h"
#include "game/menus/format/MenuTexts.h"
#include "game/net/entities/combat/NetBody.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "game/presentation/cameras/CameraProfileManager.h"
#include "game/settings/controls/Controlls.h"

#include <algorithm>

using engine::UiManager;
using InputSystem::InputManager;
using Message = TutorialPopUpHUD::Message;

namespace
{

const engine::Registration<TutorialPopUpHUD> TUTORIAL_POP_UP_REGISTRATION("TutorialPopUpHUD");
const engine::Registration<TutorialLoaderHUD> TUTORIAL_LOADER_REGISTRATION("TutorialLoaderHUD");

constexpr double SECONDS_BETWEEN_MESSAGES = 0.5;
// A player who is firing when a message appears must not close it unread.
constexpr double SECONDS_TO_READ = 0.7;
constexpr double SECONDS_BETWEEN_CHECKS = 0.2;
constexpr double SECONDS_FOR_MOVE_HINT = 4.5;
constexpr engine::Vector3 CHEST{0.0f, 1.4f, 0.0f};
constexpr float IN_VIEW = 0.8f;       // cosine
constexpr float LARGEST_MAP = 500.0f; // metres; opponents wait farther away before they spawn

GameModeTutorial* RunningTutorial()
{
	// Gives nullptr in any other game mode, and also if there is no mode.
	return dynamic_cast<GameModeTutorial*>(GameManager::CurrentGameMode());
}

void PutOwnMaskOn()
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	// Does nothing until the local player and their weapon selector exist.
	if (player != nullptr && player->WeaponSelector() != nullptr)
	{
		player->WeaponSelector()->DoMaskAction();
	}
}

void PutOwnWeaponAway()
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	if (player != nullptr && player->WeaponSelector() != nullptr)
	{
		player->WeaponSelector()->HolsterWeapon(true);
	}
}

// Returns the text key for the input device in use.
const char* KeyByDevice(const char* inTouch, const char* inKeys, const char* inGamepad)
{
	using Settings::Controlls;
	// Touch is tested before the gamepad, and the keyboard text is the fallback.
	return Controlls::UsesTouch() ? inTouch : Controlls::UsesGamepad() ? inGamepad : inKeys;
}

// Returns the movement keys as labelled on the player's keyboard, such as "W A S D".
std::string KeysForMoving()
{
	using Settings::ActionControlType;
	std::string keys;
	for (const ActionControlType way : {ActionControlType::MoveForward, ActionControlType::MoveLeft,
	                                    ActionControlType::MoveBackward, ActionControlType::MoveRight})
	{
		keys += (keys.empty() ? "" : " ") + KeyHintHUD::NameOf(way);
	}
	return keys;
}

const char* KeyForShooting()
{
	using Settings::Controlls;
	// Matters only for touch; KeyByDevice ignores the first text for the other devices.
	const bool isPressure = Controlls::m_ShootMode.Value() == Controlls::ShootMode::Touch3D;
	return KeyByDevice(isPressure ? "TUTORIAL_Shoot3DTouch" : "TUTORIAL_ShootButton", "TUTORIAL_ShootMouse",
	                   "TUTORIAL_ShootPad");
}

// Whether the opponent needs a marker. It would only cover an opponent who is in view.
bool NeedsMarker(const engine::Vector3& inPlace)
{
	const engine::Camera* camera = CameraProfileManagerBase::PlayerCamera();
	if (camera == nullptr)
	{
		return false;
	}
	const engine::SceneObject& eye = camera->Holder();
	const engine::Vector3 way = inPlace - eye.Position();
	// Seen means within about 37 degrees of the view's centre and not behind static cover.
	const bool isSeen =
	    Dot(eye.Forward(), way.Normalized()) >= IN_VIEW && HasLineOfSight(eye.Position(), inPlace, STATIC_SIGHT_LAYERS);
	// An opponent 30 metres ahead behind a wall gets a marker, one 800 metres away does not.
	return !isSeen && way.Length() <= LARGEST_MAP;
}

// Returns the opponent if they are alive and out of sight, otherwise nullptr. The tutorial sends only one at a time.
engine::SceneObject* FindHiddenOpponent()
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	const TeamAIManager* all = TeamAIManager_Component::Instance();
	std::vector<BasicBrain*> enemies;
	if (player != nullptr && all != nullptr)
	{
		all->GetMyEnemies(NetStateUtils::GetAISide(player->MultiplayerTeam()), enemies);
	}
	// Takes the first living enemy only. Without a player or manager the list is empty and the
	// result is nullptr.
	const auto found = std::ranges::find_if(enemies, &BasicBrain::IsAlive);
	engine::SceneObject* body = found != enemies.end() ? (*found)->Memory().RootTransform.Get() : nullptr;
	return body != nullptr && NeedsMarker(body->Position() + CHEST) ? body : nullptr;
}

// Includes the names of keys and buttons, because the player may have changed the bindings.
std::string TextFor(Message inType)
{
	using NewMenus::Utils::GetText;
	using Settings::ActionControlType;
	switch (inType)
	{
	case Message::ShootButton:
		// If the vault is already open, the player may not have noticed while fighting, so the message mentions it
		// first.
		return RunningTutorial() != nullptr && RunningTutorial()->IsVaultOpen()
		           ? HUDTexts::Get("TUTORIAL_OpponentLeft")
		           : GetText(KeyForShooting(), KeyHintHUD::NameOf(ActionControlType::Fire));
	case Message::Basics:
		return GetText(KeyByDevice("TUTORIAL_Basics", "TUTORIAL_BasicsKeys", "TUTORIAL_BasicsKeys"),
		               KeyHintHUD::NameOf(ActionControlType::SpecialAbility),
		               KeyHintHUD::NameOf(ActionControlType::Explosion));
	default:
		// The key contains the enumerator's name, as in TUTORIAL_Welcome, so renaming an
		// enumerator also requires renaming its text.
		return HUDTexts::Get("TUTORIAL_" + std::string(engine::EnumName(inType)));
	}
}

} // namespace

void TutorialPopUpHUD::HandleCreated()
{
	ComponentSingleton::HandleCreated();
	// From here on, network messages enter through the same method as the follow-up messages from
	// HandleClick.
	NetTutorialEventListener::OnMessage.Add(this, &TutorialPopUpHUD::ShowPopUp);
}

void TutorialPopUpHUD::SetHidden(engine::Ref<engine::SceneObject> inTrackedObjectives,
                                 engine::Ref<engine::SceneObject> inHints)
{
	// ShowPopUp and HidePopUp use both objects without a check, so this must be called before the
	// first message appears.
	m_TrackedObjectivesGO = std::move(inTrackedObjectives);
	m_HintsGO = std::move(inHints);
}

// --- Show and hide ---

void TutorialPopUpHUD::ShowPopUp(Message inType)
{
	// The later code relies on a known enumerator, both for the text key and for the choice in
	// HandleClick.
	if (inType < Message::Welcome || inType > Message::RememberSafes)
	{
		engine::Log::Error("Unknown tutorial message: " + std::to_string(static_cast<int>(inType)));
		return;
	}
	// Becomes true with CopIsComing, stays so through other messages, and ends with DrillSafe. It
	// is updated before the early return below, so a message that has to wait already counts for
	// IsOpponentFirst, which the drill hint reads.
	m_IsOpponentFirst = (m_IsOpponentFirst || inType == Message::CopIsComing) && inType != Message::DrillSafe;
	// The pause after a click is still running. There is one place to wait, so a newer message
	// replaces an older one; HandleClick shows it after closing the pop-up.
	if (m_IsClicked)
	{
		// The message that follows the one just read comes first.
		m_Waiting = inType;
		return;
	}
	BlockActions(true);
	m_TutorialMessageType = inType;
	// Restarts the reading time for each message, including those of a chain.
	m_ShownAt = engine::Time::Now();
	m_MessageText->SetText(TextFor(inType));
	// The advisor is not changed back, so the later messages keep the police one.
	if (inType == Message::PlayAsCop)
	{
		m_Advisor->SetActive(false);
		m_AdvisorCop->SetActive(true);
	}
	// The movement hint may still be on the screen from an earlier message.
	UiManager::Hide(ElementNamesHUD::TutorialMoveAim);
	UiManager::Show(ElementNamesHUD::TutorialPopUp);
	// Needed in a chain too, because HandleClick hides the message but leaves the pop-up around it
	// open.
	UiManager::Show(ElementNamesHUD::TutorialPopUpMessage);
	// Lets Enter and the gamepad close it as well.
	m_Continue->Select();
	m_TrackedObjectivesGO->SetActive(false);
	m_HintsGO->SetActive(false);
	HUDBase::UnlockCurosr();
}

void TutorialPopUpHUD::HidePopUp()
{
	m_TrackedObjectivesGO->SetActive(true);
	m_HintsGO->SetActive(true);
	UiManager::Hide(ElementNamesHUD::TutorialPopUp);
	// Ends only the blocks on moving, looking and shooting.
	BlockActions(false);
	HUDBase::LockCurosr();
}

void TutorialPopUpHUD::BlockActions(bool inBlock)
{
	if (InputManager* input = InputManager::Instance())
	{
		input->BlockMoving(inBlock, *this);
		input->BlockLooking(inBlock, *this);
		input->BlockShooting(inBlock, *this);
		// These three pass true in both cases, so switching weapons, reloading and jumping remain
		// blocked after a message is closed.
		input->BlockSwitchWeapon(true, *this);
		input->BlockReloadWeapon(true, *this);
		input->BlockJump(true, *this);
	}
}

// --- After a message was read ---

void TutorialPopUpHUD::OnClick()
{
	// Ignores a second click on the same message.
	if (engine::Time::Now() - m_ShownAt >= SECONDS_TO_READ && !std::exchange(m_IsClicked, true))
	{
		// The time is tested before m_IsClicked is set. The other way round, a click after 0.3
		// seconds would set the flag without starting the task that clears it, and the message
		// could no longer be closed.
		StartTask(HandleClick());
	}
}

engine::Task TutorialPopUpHUD::HandleClick()
{
	// Hides only the message; the controls stay blocked during the pause.
	UiManager::Hide(ElementNamesHUD::TutorialPopUpMessage);
	co_await engine::Seconds(SECONDS_BETWEEN_MESSAGES);
	// Must be cleared before the switch, otherwise ShowPopUp would put a follow-up message into
	// m_Waiting instead of showing it.
	m_IsClicked = false;
	const auto answer = [this] { NetTutorialEventListener::SendTutorialMessageEventToServer(m_TutorialMessageType); };
	switch (m_TutorialMessageType)
	{
	// Cases that end with co_return continue a chain: they send no reply and keep the controls
	// blocked. A message in m_Waiting stays there until a later click reaches the end of this
	// function.
	case Message::Welcome:
		ShowPopUp(Message::MoveToSafe);
		co_return;
	case Message::CopIsComing:
		ShowPopUp(Message::ShootButton);
		co_return;
	case Message::DrillSecure:
		ShowPopUp(Message::SafeIsOpen);
		co_return;
	case Message::PlayAsCop:
		ShowPopUp(Message::CopObjective);
		co_return;
	case Message::CopObjective:
		ShowPopUp(Message::MoveNearSafeCop);
		co_return;
	case Message::SafeSecured:
		ShowPopUp(Message::Basics);
		co_return;
	case Message::Basics:
		ShowPopUp(Message::RememberSafes);
		co_return;
	case Message::MoveToSafe:
		// Sends no reply here, because UnblockAndReply does so at the end of the wait. The task
		// runs beside this one, so the pop-up closes at once.
		StartTask(ShowTutorialMoveAimHint());
		break;
	case Message::ShootButton:
		answer();
		RunningTutorial()->UnblockShooting();
		break;
	case Message::SafeIsOpen:
		answer();
		// Seen from outside, hands and gun would float in the air.
		PutOwnWeaponAway();
		RunningTutorial()->TutorialObjectiveCamera();
		break;
	case Message::MoveNearSafeCop:
		// The exchange clears the flag, so a repeated message does not put the mask on and wait
		// again. Both branches lead to one reply, the first after the wait and the second
		// immediately.
		if (std::exchange(m_IsBlocked, false))
		{
			StartTask(UnblockMoving());
		}
		else
		{
			answer();
		}
		break;
	default:
		answer();
		break;
	}
	// Must come before the waiting message is shown, or it would close that message and unblock
	// the controls under it.
	HidePopUp();
	// Empties m_Waiting before ShowPopUp, so the same message is not shown again after the next
	// click.
	if (const std::optional<Message> next = std::exchange(m_Waiting, std::nullopt))
	{
		ShowPopUp(*next);
	}
}

// Explains the movement controls as soon as the player can move.
engine::Task TutorialPopUpHUD::ShowTutorialMoveAimHint()
{
	// Waits for the mask and the unblocking, so the hint appears about two seconds after the
	// pop-up starts to close. The texts are chosen only then and match the device in use at that
	// moment.
	co_await UnblockMoving();
	m_MoveHint->SetText(HUDTexts::Fill(
	    KeyByDevice("TUTORIAL_HintMove", "TUTORIAL_HintMoveKeys", "TUTORIAL_HintMovePad"), KeysForMoving()));
	m_LookHint->SetText(
	    HUDTexts::Get(KeyByDevice("TUTORIAL_HintLook", "TUTORIAL_HintLookMouse", "TUTORIAL_HintLookPad")));
	UiManager::Show(ElementNamesHUD::TutorialMoveAim);
	co_await engine::Seconds(SECONDS_FOR_MOVE_HINT);
	UiManager::Hide(ElementNamesHUD::TutorialMoveAim);
}

engine::Task TutorialPopUpHUD::UnblockMoving()
{
	PutOwnMaskOn();
	// Moving stays blocked by the game mode during this time, although HidePopUp has already ended
	// the pop-up's own block.
	co_await engine::Seconds(2.0);
	UnblockAndReply();
}

void TutorialPopUpHUD::UnblockAndReply()
{
	// Without a running tutorial there is nothing to unblock, but the reply is still sent.
	if (GameModeTutorial* lesson = RunningTutorial())
	{
		lesson->UnblockMoving();
	}
	NetTutorialEventListener::SendTutorialMessageEventToServer(m_TutorialMessageType);
	if (auto* display = engine::FindComponent<PlayAnimsHUD>())
	{
		display->ShowHUDElements();
	}
}

void TutorialPopUpHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_MessageText", &TutorialPopUpHUD::m_MessageText);
	outType.Field("m_Continue", &TutorialPopUpHUD::m_Continue);
	outType.Field("m_Advisor", &TutorialPopUpHUD::m_Advisor);
	outType.Field("m_AdvisorCop", &TutorialPopUpHUD::m_AdvisorCop);
	outType.Field("m_MoveHint", &TutorialPopUpHUD::m_MoveHint);
	outType.Field("m_LookHint", &TutorialPopUpHUD::m_LookHint);
	// Registered by name as an operation, since no method here calls it; the signature has to stay
	// free of parameters.
	outType.Operation("OnClick", &TutorialPopUpHUD::OnClick);
}

// --- TutorialLoaderHUD ---

void TutorialLoaderHUD::HandleStarted()
{
	// In other modes neither the pop-up nor the opponent's marker is created.
	if (!GameDefs::GameMode::IsTutorial())
	{
		return;
	}
	// Falls back to the loader's own object if no parent is set.
	engine::SceneObject* screen =
	    engine::Template::Load("Gui/HUD/TUTORIAL_HUD").Instantiate(m_Parent ? m_Parent.Get() : &Holder());
	auto* popUp = screen != nullptr ? screen->GetComponentInChildren<TutorialPopUpHUD>(true) : nullptr;
	if (popUp != nullptr)
	{
		popUp->SetHidden(m_TrackedObjectivesGO, m_HintsGO);
	}
	// A child of the tracked objectives, so it disappears with them while a message is open.
	engine::SceneObject* mark = engine::Template::Load("HUD/Opponent").Instantiate(m_TrackedObjectivesGO.Get());
	StartTask(MarkOpponent(mark != nullptr ? mark->GetComponent<TrackedObjectiveHUD>() : nullptr));
}

engine::Task TutorialLoaderHUD::MarkOpponent(engine::Ref<TrackedObjectiveHUD> inMark)
{
	// Ends at once if the template or its component was not found, as inMark is then null.
	while (inMark)
	{
		// Repeated five times per second, because the opponent may step in or out of view, die or
		// be replaced. A nullptr result hides the marker, and CHEST puts it at the same point that
		// NeedsMarker tested.
		inMark->SetTarget(FindHiddenOpponent(), ColorDefs::HeisterRedLight, CHEST);
		co_await engine::Seconds(SECONDS_BETWEEN_CHECKS);
	}
}

void TutorialLoaderHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Parent", &TutorialLoaderHUD::m_Parent);
	outType.Field("m_TrackedObjectivesGO", &TutorialLoaderHUD::m_TrackedObjectivesGO);
	outType.Field("m_HintsGO", &TutorialLoaderHUD::m_HintsGO);
}
