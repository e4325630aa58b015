#include "game/match/triggers/MovingDoor.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/Network.h"
#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/fx/audio/AudioMixerController.h"
#include "game/presentation/sectors/Portal.h"

#include <algorithm>
#include <cmath>

namespace
{

const engine::Registration<MovingDoor> MOVING_DOOR_REGISTRATION("MovingDoor");

void Show(const std::vector<engine::Ref<engine::Renderer>>& inRenderers, bool inAreVisible)
{
	for (const engine::Ref<engine::Renderer>& renderer : inRenderers)
	{
		if (renderer)
		{
			renderer->SetEnabled(inAreVisible);
		}
	}
}

void DropInactive(std::vector<engine::Ref<engine::Renderer>>& outRenderers)
{
	std::erase_if(outRenderers, [](const auto& inRenderer) { return !inRenderer || !inRenderer->Holder().IsActive(); });
}

} // namespace

void MovingDoor::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_DoorEnabled", &MovingDoor::m_DoorEnabled);
	outType.Field("m_EnabledColor", &MovingDoor::m_EnabledColor);
	outType.Field("m_DisabledColor", &MovingDoor::m_DisabledColor);
	outType.Field("m_AnimationSpeed", &MovingDoor::m_AnimationSpeed);
	outType.Field("m_AutoClose", &MovingDoor::m_AutoClose);
	outType.Field("m_AutoCloseAfter", &MovingDoor::m_AutoCloseAfter);
	outType.Field("m_OpeningSound", &MovingDoor::m_OpeningSound);
	outType.Field("m_OpenedSound", &MovingDoor::m_OpenedSound);
	outType.Field("m_ClosingSound", &MovingDoor::m_ClosingSound);
	outType.Field("m_ClosedSound", &MovingDoor::m_ClosedSound);
	outType.Field("m_Portal", &MovingDoor::m_Portal);
	outType.Field("m_ColoredDoorRenderers", &MovingDoor::m_ColoredDoorRenderers);
	outType.Field("m_EnabledDoorIcons", &MovingDoor::m_EnabledDoorIcons);
	outType.Field("m_DisabledDoorIcons", &MovingDoor::m_DisabledDoorIcons);
	outType.Field("m_DisaleCollidersWhileMoving", &MovingDoor::m_DisaleCollidersWhileMoving);
}

void MovingDoor::HandleCreated()
{
	m_Animation = GetComponent<engine::ClipPlayer>();
	if (m_Animation)
	{
		m_Animation->SetPlaysOnWake(false);
	}
	DropInactive(m_ColoredDoorRenderers);
	DropInactive(m_EnabledDoorIcons);
	DropInactive(m_DisabledDoorIcons);
	m_Sound = GetComponent<engine::AudioSource>();
	if (!m_Sound)
	{
		m_Sound = Holder().AddComponent<engine::AudioSource>();
		m_Sound->SetOutputGroup(AudioMixerController::GetGroup(AudioMixerController::AudioGroup::Environment));
		m_Sound->SetSpatialBlend(0.8f);
	}
	m_Sound->SetPlaysOnWake(false); // no sound when the door is activated again
	m_DoorEnabled ? EnableMoving() : DisableMoving(false);
}

void MovingDoor::HandleEnabled()
{
	// Finishes a movement that was interrupted when the door was deactivated.
	if (m_ActualState == ActualState::Opening)
	{
		FinishOpening();
	}
	else if (m_ActualState == ActualState::Closing)
	{
		FinishClosing();
	}
	StartTask(RunDoor(++m_TaskID));
}

void MovingDoor::HandleDisabled()
{
	++m_TaskID;
}

// --- Requests ---

void MovingDoor::OnTriggerMessage(TriggerDefs::Message inMessage, engine::SceneObject*)
{
	using TriggerDefs::Message;
	if (engine::Network::IsClient())
	{
		engine::Log::Error("Received message on client! " + Holder().Name());
		return;
	}
	switch (inMessage)
	{
	case Message::On:
		OpendDoor();
		break;
	case Message::Off:
		CloseDoor();
		break;
	case Message::Toggle:
		m_RequestedState == RequestedStates::Closed ? OpendDoor() : CloseDoor();
		break;
	case Message::TriggerEnter:
		StopAutoClose();
		break;
	case Message::TriggerLeave:
		StartAutoClose();
		break;
	case Message::Enable:
		EnableMoving();
		break;
	case Message::Disable:
	case Message::StandBy:
		DisableMoving(inMessage == Message::StandBy);
		break;
	case Message::Oneshot:
		break;
	}
}

void MovingDoor::StartAutoClose()
{
	if (m_AutoClose)
	{
		m_StartAutoCloseTime = engine::Time::Now() + m_AutoCloseAfter;
	}
}

void MovingDoor::StopAutoClose()
{
	if (m_AutoClose)
	{
		m_StartAutoCloseTime = 0.0;
	}
}

void MovingDoor::EnableMoving()
{
	Show(m_EnabledDoorIcons, true);
	Show(m_DisabledDoorIcons, false);
	Tint(m_EnabledColor);
	m_DoorEnabled = true;
	FireEnabledStateChangedEvent(true);
}

void MovingDoor::DisableMoving(bool inIsStandBy)
{
	Show(m_EnabledDoorIcons, false);
	Show(m_DisabledDoorIcons, true);
	const engine::Color& on = m_EnabledColor;
	const engine::Color& off = m_DisabledColor;
	Tint(inIsStandBy ? engine::Color{on.R + off.R, on.G + off.G, on.B + off.B, on.A + off.A} : off);
	m_DoorEnabled = false;
	FireEnabledStateChangedEvent(false);
}

void MovingDoor::Tint(const engine::Color& inColor)
{
	for (const engine::Ref<engine::Renderer>& renderer : m_ColoredDoorRenderers)
	{
		const std::shared_ptr<engine::Material> material = renderer ? renderer->MaterialInstance() : nullptr;
		if (material != nullptr)
		{
			material->SetMainColor(inColor);
		}
	}
}

// --- Movement ---

engine::Task MovingDoor::RunDoor(int inTaskId)
{
	while (inTaskId == m_TaskID)
	{
		if (StartMoving())
		{
			co_await engine::Seconds(MovementSeconds());
			if (inTaskId != m_TaskID)
			{
				break;
			}
			m_ActualState == ActualState::Opening ? FinishOpening() : FinishClosing();
		}
		co_await engine::NextFrame();
	}
}

bool MovingDoor::StartMoving()
{
	if (m_RequestedState == RequestedStates::Closed && m_ActualState == ActualState::Closed)
	{
		m_StartAutoCloseTime = 0.0;
		return false;
	}
	if (m_StartAutoCloseTime > 0.0 && engine::Time::Now() > m_StartAutoCloseTime)
	{
		m_StartAutoCloseTime = 0.0;
		CloseDoor();
	}
	const bool isToBeOpen = m_RequestedState == RequestedStates::Opened && m_DoorEnabled;
	if (isToBeOpen == (m_ActualState == ActualState::Opened))
	{
		return false;
	}
	isToBeOpen ? StartOpening() : StartClosing();
	return true;
}

float MovingDoor::MovementSeconds() const
{
	return m_Animation && !m_Animation->States().empty() ? m_Animation->States().front().Length() / m_AnimationSpeed
	                                                     : 0.0f;
}

void MovingDoor::Move(float inSpeed)
{
	if (m_Animation && !m_Animation->States().empty())
	{
		m_Animation->Stop();
		m_Animation->States().front().Speed = inSpeed;
		m_Animation->Play();
	}
	SetMovingColliders(false);
}

void MovingDoor::StartOpening()
{
	Move(m_AnimationSpeed);
	m_ActualState = ActualState::Opening;
	if (m_Portal)
	{
		m_Portal->Open();
	}
	PlaySound(m_OpeningSound);
	Show(m_EnabledDoorIcons, false);
}

void MovingDoor::FinishOpening()
{
	// The colliders stay off: the leaves of two doors side by side stand in each other's opening.
	m_ActualState = ActualState::Opened;
	PlaySound(m_OpenedSound);
}

void MovingDoor::StartClosing()
{
	Move(-m_AnimationSpeed);
	m_ActualState = ActualState::Closing;
	m_StartAutoCloseTime = 0.0;
	PlaySound(m_ClosingSound);
}

void MovingDoor::FinishClosing()
{
	m_ActualState = ActualState::Closed;
	PlaySound(m_ClosedSound);
	Show(m_EnabledDoorIcons, m_DoorEnabled);
	if (m_Portal)
	{
		m_Portal->Close();
	}
	SetMovingColliders(true);
}

void MovingDoor::PlaySound(const std::shared_ptr<engine::AudioClip>& inClip)
{
	if (inClip != nullptr)
	{
		m_Sound->Stop();
		m_Sound->SetClip(inClip);
		m_Sound->Play();
	}
}

void MovingDoor::SetMovingColliders(bool inAreOn)
{
	for (const engine::Ref<engine::Collider>& collider : m_DisaleCollidersWhileMoving)
	{
		if (collider)
		{
			collider->SetEnabled(inAreOn);
		}
	}
}
