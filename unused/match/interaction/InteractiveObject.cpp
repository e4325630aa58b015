/*
 * Detects the local player near an object and uses it. FollowPlayers waits for a player body and
 * calls StartHandling, which starts GetHandlingRoutine under a new m_TaskID; that loop polls
 * Measure for as long as IsCurrent holds. The base class is used on contact, while the usable one
 * also checks the facing angle, counts hold time and takes key presses through HandlePress.
 * Disabling has to raise the ID, because the handling loops are stopped by nothing else here.
 */
#include "unused/match/interaction/InteractiveObject.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/fx/audio/AudioMixerController.h"
#include "game/hud/round/UseButtonUpdater.h"
#include "game/input/actions/InputManager.h"
#include "game/settings/controls/ActionControlType.h"

#include <algorithm>

using engine::Vector3;
using InputSystem::InputManager;
using UseButtonState = UseButtonUpdater::UseButtonState;

namespace
{

const engine::Registration<InteractiveObject> INTERACTIVE_OBJECT_REGISTRATION("InteractiveObject");
const engine::Registration<InteractiveUsableObject> INTERACTIVE_USABLE_OBJECT_REGISTRATION("InteractiveUsableObject");

// Cosine of the largest angle between the player's view and the object: 0.85 is about 32 degrees
// to either side.
constexpr float FACING_LIMIT = 0.85f;

} // namespace

// --- InteractiveObject ---

void InteractiveObject::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Distance_X", &InteractiveObject::m_Distance_X);
	outType.Field("m_PlayerOffsetY", &InteractiveObject::m_PlayerOffsetY);
	outType.Field("m_UseSound", &InteractiveObject::m_UseSound);
}

void InteractiveObject::HandleCreated()
{
	// Squared once here, so later changes to m_Distance_X have no effect. 2.89 is 1.7 squared: a
	// distance of 1.5 gives 2.25 for the horizontal limit and 6.5025 for the full one, a radius of
	// 2.55.
	m_Distance2NoY = m_Distance_X * m_Distance_X;
	m_Distance2 = m_Distance2NoY * 2.89f;
}

void InteractiveObject::HandleEnabled()
{
	m_Search = StartTask(FollowPlayers());
}

void InteractiveObject::HandleDisabled()
{
	m_Search.Stop();
	// m_Search covers only FollowPlayers. The new ID makes a handling loop that is still waiting
	// end at its next check.
	++m_TaskID;
}

engine::Task InteractiveObject::FollowPlayers()
{
	engine::Until isThere([] {
		const PlayerGameData* player = PlayerGameData::CurrentClient();
		return player != nullptr && player->HumanTransform() != nullptr;
	});
	// Players get a new body in each round.
	engine::Until isGone([this] { return !m_PlayerTransform; });
	while (true)
	{
		co_await isThere;
		m_PlayerTransform = PlayerGameData::CurrentClient()->HumanTransform();
		StartHandling();
		// The reference turns empty when the body is gone; only then is the next one looked up.
		co_await isGone;
	}
}

void InteractiveObject::StartHandling()
{
	// Raised even if no task starts, so that an older loop ends and two never handle the same
	// object side by side.
	++m_TaskID;
	if (m_PlayerTransform && IsRunning())
	{
		StartTask(GetHandlingRoutine(m_TaskID));
	}
}

InteractiveObject::Reach InteractiveObject::Measure(const Vector3& inPosition) const
{
	const Vector3 way = inPosition - m_PlayerTransform->Position();
	// Measures from a point m_PlayerOffsetY above the player's origin. Both limits must hold: the
	// horizontal one keeps the reach narrow, the larger one still allows for a difference in
	// height.
	const float distance2 = (way - Vector3(0.0f, m_PlayerOffsetY, 0.0f)).SquaredLength();
	return {distance2 <= m_Distance2 && way.X * way.X + way.Z * way.Z < m_Distance2NoY, distance2};
}

float InteractiveObject::Reach::NextCheck() const
{
	// At 5 units, 25 / 100 gives 0.25 s. At 4 units, 0.16 is below 0.2 and becomes 0, so nearby
	// players are checked each frame. From about 17.3 units on, the wait stays at 3 s.
	const float seconds = std::clamp(SquaredDistance / 100.0f, 0.1f, 3.0f);
	return seconds < 0.2f ? 0.0f : seconds;
}

engine::Task InteractiveObject::GetHandlingRoutine(int inTaskId)
{
	co_await engine::NextFrame();
	co_await engine::NextFrame();
	// Read once, after the two frames: the loop keeps measuring to this point even if the object
	// moves later.
	const Vector3 position = Holder().Position();
	while (IsCurrent(inTaskId))
	{
		const Reach reach = Measure(position);
		// An override of OnUse that returns false keeps the loop running, so the object can be
		// tried again.
		if (reach.IsInRange && OnUse())
		{
			break;
		}
		co_await engine::Seconds(reach.NextCheck());
	}
}

bool InteractiveObject::OnUse()
{
	PlaySound(m_UseSound);
	Holder().SetActive(false);
	return true;
}

void InteractiveObject::PlaySound(const std::shared_ptr<engine::AudioClip>& inClip) const
{
	// Played at a point in the world instead of through a source on this object, which OnUse
	// deactivates right afterwards.
	engine::AudioSource::PlayAtPoint(inClip, Holder().Position(), 1.0f,
	                                 AudioMixerController::GetGroup(AudioMixerController::AudioGroup::Effects));
}

// --- InteractiveUsableObject ---

void InteractiveUsableObject::Describe(engine::TypeDescription& outType)
{
	// Without this call the fields of the base class would be missing from the description of this
	// type.
	InteractiveObject::Describe(outType);
	outType.Field("m_UseNotRequired", &InteractiveUsableObject::m_UseNotRequired);
	outType.Field("m_InteractionString", &InteractiveUsableObject::m_InteractionString);
	outType.Field("m_RequiredHoldTime", &InteractiveUsableObject::m_RequiredHoldTime);
	outType.Field("m_SoundDisabled", &InteractiveUsableObject::m_SoundDisabled);
}

void InteractiveUsableObject::HandleDisabled()
{
	InteractiveObject::HandleDisabled();
	ReleaseButton();
}

void InteractiveUsableObject::ReleaseButton()
{
	UseButtonUpdater::SetTargetButtonState(UseButtonState::Disabled, 0.0f, 0.0f, {});
	m_IsInValidRangeAndAngle = false;
	InputManager* input = InputManager::Instance();
	// The exchange makes repeated calls harmless: only the first one after a registration
	// unregisters. The pair of object and method must match the one that was registered.
	if (std::exchange(m_IsRegistered, false) && input != nullptr)
	{
		input->SafelyUnregisterButtonStateChanged(Settings::ActionControlType::UseInteraction,
		                                          {this, &InteractiveUsableObject::HandlePress});
	}
}

engine::Task InteractiveUsableObject::GetHandlingRoutine(int inTaskId)
{
	InputManager* input = InputManager::Instance();
	// The registration outlives a single routine, so a new player body doesn't add the handler
	// twice. If it fails, the next routine tries again.
	if (!m_IsRegistered && input != nullptr)
	{
		m_IsRegistered = input->RegisterButtonStateChanged(Settings::ActionControlType::UseInteraction,
		                                                   {this, &InteractiveUsableObject::HandlePress});
	}
	UseButtonUpdater::SetTargetButtonState(UseButtonState::Disabled, 0.0f, 0.0f, {});
	m_IsInValidRangeAndAngle = false;
	Reach reach;
	while (IsCurrent(inTaskId))
	{
		bool isInPlace = false;
		// While invisible, the object counts as out of place and reach keeps its last value. At
		// the start that is distance 0, which means a check each frame.
		if (GetIsVisible())
		{
			reach = Measure(Holder().Position());
			isInPlace = reach.IsInRange && IsFaced();
		}
		if (!isInPlace)
		{
			// Leaving or looking away loses all progress; holds don't add up across visits.
			m_HoldTimer = 0.0f;
		}
		if (isInPlace != m_IsInValidRangeAndAngle)
		{
			SetInPlace(isInPlace);
		}
		if (IsHolding() && m_RequiredHoldTime > 0.0f && m_HoldTimer >= m_RequiredHoldTime)
		{
			// Resets the timer before the use, so one full hold gives one use. With
			// m_UseNotRequired, counting starts again from 0 while the player stays.
			SetHeld(false);
			OnUse();
		}
		const float wait = reach.NextCheck();
		co_await engine::Seconds(wait);
		// The delta covers just the last frame, so time is added only after a wait of one frame.
		// Being unscaled, it ignores slow motion and pauses of the game time.
		if (wait <= 0.0f && IsHolding() && m_IsInValidRangeAndAngle)
		{
			m_HoldTimer += engine::Time::UnscaledDelta();
			UseButtonUpdater::SetUseTimers(m_HoldTimer, m_RequiredHoldTime, m_InteractionString);
		}
	}
	if (Player() == nullptr)
	{
		m_HoldTimer = 0.0f;
	}
}

bool InteractiveUsableObject::IsFaced() const
{
	Vector3 way = Holder().Position() - Player()->Position();
	// Height is ignored, so an object above or below eye level can still be faced.
	way.Y = 0.0f;
	return engine::Dot(way.Normalized(), Player()->Forward()) > FACING_LIMIT;
}

void InteractiveUsableObject::SetInPlace(bool inIsInPlace)
{
	UseButtonState state = UseButtonState::Disabled;
	if (inIsInPlace)
	{
		state = m_UseNotRequired ? UseButtonState::Hidden
		        : GetIsEnabled() ? UseButtonState::EnabledGreen
		                         : UseButtonState::EnabledRed;
	}
	UseButtonUpdater::SetTargetButtonState(state, 0.0f, 0.0f, inIsInPlace ? m_InteractionString : std::string());
	// Set before the event, so listeners that lead back into this object find the new state.
	m_IsInValidRangeAndAngle = inIsInPlace;
	OnPlayerInRangeChanged(inIsInPlace);
}

void InteractiveUsableObject::SetHeld(bool inIsHeld)
{
	m_BeingHeld = inIsHeld;
	m_HoldTimer = 0.0f;
	if (!inIsHeld)
	{
		UseButtonUpdater::SetUseTimers(0.0f, 0.0f, {});
	}
}

void InteractiveUsableObject::HandlePress(const InputSystem::InputDefs::ButtonStateInfo& inInfo)
{
	if (!m_IsInValidRangeAndAngle)
	{
		return;
	}
	// Any phase other than Began counts as letting go and ends the hold.
	const bool isPressed = inInfo.m_Phase == engine::TouchPhase::Began;
	if (!m_UseNotRequired)
	{
		SetHeld(isPressed);
	}
	// With a hold time above 0 the press only starts the hold, and GetHandlingRoutine calls OnUse
	// later.
	if (isPressed && m_RequiredHoldTime <= 0.0f)
	{
		OnUse();
	}
}

bool InteractiveUsableObject::OnUse()
{
	// A disabled object without a sound of its own for that falls back to the normal use sound.
	PlaySound(!GetIsEnabled() && m_SoundDisabled != nullptr ? m_SoundDisabled : m_UseSound);
	return true;
}
