#pragma once

#include "engine/maths/Shapes.h"
#include "game/match/triggers/MessageReceiver.h"

#include <memory>
#include <vector>

namespace engine
{
class AudioClip;
class AudioSource;
class ClipPlayer;
class Renderer;
} // namespace engine

class Portal;

// Animated door, controlled by messages. Moves when it is enabled and has finished its last movement. Clients receive
// the requested state from the server.
class MovingDoor final : public MessageReceiver
{
public:
	enum class RequestedStates : int
	{
		Opened = 0,
		Closed = 1
	};
	enum class ActualState : int
	{
		Opened = 0,
		Opening = 1,
		Closed = 2,
		Closing = 3
	};

	RequestedStates DoorRequestedStates() const { return m_RequestedState; }
	void OpendDoor() { m_RequestedState = RequestedStates::Opened; }
	void CloseDoor() { m_RequestedState = RequestedStates::Closed; }

	// A disabled door closes, but remembers a request to open.
	bool IsEnabled() const override { return m_DoorEnabled; }
	void EnableMoving();
	void DisableMoving(bool inIsStandBy);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

	// --- Not called yet ---
	ActualState DoorActualState() const { return m_ActualState; }

protected:
	void OnTriggerMessage(TriggerDefs::Message inMessage, engine::SceneObject* inSource) override;

private:
	using Renderers = std::vector<engine::Ref<engine::Renderer>>;

	engine::Task RunDoor(int inTaskId);
	// Returns false if the door is already in the requested state.
	bool StartMoving();
	float MovementSeconds() const;
	void Move(float inSpeed);
	void StartOpening();
	void FinishOpening();
	void StartClosing();
	void FinishClosing();
	void StartAutoClose();
	void StopAutoClose();
	void PlaySound(const std::shared_ptr<engine::AudioClip>& inClip);
	void Tint(const engine::Color& inColor);
	void SetMovingColliders(bool inAreOn);

	// --- Set in the level ---
	bool m_DoorEnabled = true;
	engine::Color m_EnabledColor{0.0f, 1.0f, 0.0f, 1.0f};
	engine::Color m_DisabledColor{1.0f, 0.0f, 0.0f, 1.0f};
	float m_AnimationSpeed = 1.0f;
	bool m_AutoClose = false;
	float m_AutoCloseAfter = 0.0f;
	std::shared_ptr<engine::AudioClip> m_OpeningSound;
	std::shared_ptr<engine::AudioClip> m_OpenedSound;
	std::shared_ptr<engine::AudioClip> m_ClosingSound;
	std::shared_ptr<engine::AudioClip> m_ClosedSound;
	engine::Ref<Portal> m_Portal;
	Renderers m_ColoredDoorRenderers;
	Renderers m_EnabledDoorIcons;
	Renderers m_DisabledDoorIcons;
	std::vector<engine::Ref<engine::Collider>> m_DisaleCollidersWhileMoving;

	// --- Runtime state ---
	RequestedStates m_RequestedState = RequestedStates::Closed;
	ActualState m_ActualState = ActualState::Closed;
	int m_TaskID = 0;
	double m_StartAutoCloseTime = 0.0; // game time; 0: not scheduled
	engine::Ref<engine::ClipPlayer> m_Animation;
	engine::Ref<engine::AudioSource> m_Sound;
};
